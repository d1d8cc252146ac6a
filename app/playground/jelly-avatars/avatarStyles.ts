import { Avatar, Style } from '@dicebear/core'
import croodlesNeutral from '@dicebear/styles/croodles-neutral.json'
import glass from '@dicebear/styles/glass.json'
import { initialsStyle } from '@/ui/avatar/initialsStyle'

/** The drawing kit's own names, such as `seed`, `backgroundColor` and `animationVariant`. */
export type AvatarOptions = Record<string, unknown>
type Seed = string | number | null | undefined

/** Pictures for things that have none. Heavy: a page that doesn't need them at once loads this file later. */
export const AVATAR_STYLES = {
  croodlesNeutral: new Style(croodlesNeutral),
  /** Its two shapes drift when `animationVariant` names a pace, unless the system asks for less motion. */
  glass: new Style(glass),
  initials: initialsStyle,
}

/** Deterministic for the same options. */
export const avatarDataUri = (style: keyof typeof AVATAR_STYLES, options: AvatarOptions = {}) =>
  new Avatar(AVATAR_STYLES[style] as Style<unknown>, options).toDataUri()

export const croodlesNeutralAvatar = (seed: Seed, options?: AvatarOptions) =>
  avatarDataUri('croodlesNeutral', { seed: String(seed ?? 0), ...options })

export const glassAvatar = (seed: Seed, options?: AvatarOptions) =>
  avatarDataUri('glass', { seed: String(seed ?? 0), ...options })

/** @public */
export const solidInitialsAvatar = (seed: Seed, options?: AvatarOptions) =>
  avatarDataUri('initials', { seed: String(seed ?? ''), backgroundColorFill: 'solid', ...options })
