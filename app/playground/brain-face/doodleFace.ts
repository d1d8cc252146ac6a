import { Avatar, Style } from '@dicebear/core'
import croodles from '@dicebear/styles/croodles.json'
import { croodlesNeutralAvatar } from '../jelly-avatars/avatarStyles'

const FULL_STYLE = new Style<unknown>(croodles)

/** A data URI without a background. The full face has a head and hair too. */
export function doodleFace(kind: 'neutral' | 'full', seed: string): string {
  if (kind === 'neutral') return croodlesNeutralAvatar(seed, { backgroundColor: [] })
  return new Avatar(FULL_STYLE, { seed, backgroundColor: [] }).toDataUri()
}
