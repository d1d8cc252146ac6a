import { withDrawings } from './withDrawings'

export type AvatarPace = 'none' | 'slowest' | 'slow' | 'medium' | 'fast' | 'fastest'

export interface AvatarSubject {
  uid?: string | number | null
  image?: string | null
}

/** The person's own picture, else one drawn from their id. Ask inside a computed value: it may arrive later. */
export function userAvatarSrc(subject: AvatarSubject | null | undefined, pace: AvatarPace = 'none'): string {
  return subject?.image || withDrawings((kit) => kit.drawPerson(String(subject?.uid || 0), pace))
}
