import { type MaybeRefOrGetter, toValue } from 'vue'
import { type AvatarPace, type AvatarSubject, userAvatarSrc } from './userAvatarSrc'

/** As `userAvatarSrc`, with a pace that may change. */
export function useAvatar(
  subject: AvatarSubject | null | undefined,
  pace: MaybeRefOrGetter<AvatarPace> = 'none',
): string {
  return userAvatarSrc(subject, toValue(pace))
}
