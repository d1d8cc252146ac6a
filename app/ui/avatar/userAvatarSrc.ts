import { withDrawings } from './withDrawings'

export type AvatarPace = 'none' | 'slowest' | 'slow' | 'medium' | 'fast' | 'fastest'

export interface AvatarSubject {
  uid?: string | number | null
  image?: string | null
}

/**
 * The user's picture, else an avatar generated from their id. Call it in a computed value, since the
 * drawing code loads later.
 */
export function userAvatarSrc(subject: AvatarSubject | null | undefined, pace: AvatarPace = 'none'): string {
  return subject?.image || withDrawings((kit) => kit.drawPerson(String(subject?.uid || 0), pace))
}
