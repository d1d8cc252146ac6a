import type { JellyStateKey } from '@/visuals/jelly/jellyStates'

export type CoachMarkSide = 'top' | 'bottom' | 'left' | 'right'
export type DismissReason = 'close' | 'escape' | 'outside'
export type CoachMarkJellyPose = JellyStateKey | 'auto' | 'none'
export type CoachMarkDesign = 'onion' | 'card'
export type CoachMarkMotion =
  'bloom' | 'drop' | 'hinge' | 'pop' | 'swell' | 'silk' | 'breathe' | 'lift' | 'settle' | 'draw'
export type CoachMarkAnimation = 'spring' | 'pop' | 'rise' | 'blur' | 'unfold' | 'stock'
export type CoachMarkBlocking = 'outside' | 'all' | 'none'
export type CoachMarkTracking = 'optimized' | 'always'

/** Placement and look of the popover. Not used by the bottom sheet. */
export interface CoachMarkPlacement {
  /** `left` and `right` are mirrored in right-to-left languages, and become `bottom` on a phone. */
  side?: CoachMarkSide
  align?: 'start' | 'center' | 'end'
  sideOffset?: number
  collisionPadding?: number
  collisionBoundary?: Element | null | (Element | null)[]
  avoidCollisions?: boolean
  sticky?: 'partial' | 'always'
  hideWhenDetached?: boolean
  /** `always`: measures every frame, for anchors moved by a CSS animation. */
  tracking?: CoachMarkTracking
  design?: CoachMarkDesign
  /** The entrance of the card. */
  animation?: CoachMarkAnimation
  /** The entrance of the onion, and its base duration in ms. */
  motion?: CoachMarkMotion
  duration?: number
  arrow?: boolean
  width?: number
  /** Glides when the anchor changes while it is open. */
  moveTransition?: boolean
}

export interface CoachMarkContent {
  eyebrow?: string
  title?: string
  primaryLabel?: string
  secondaryLabel?: string
  step?: { index: number; total: number }
  closable?: boolean
  jelly?: CoachMarkJellyPose
}

const MIRRORED = { left: 'right', right: 'left' } as const

export function physicalSide(side: CoachMarkSide, { isRtl, isPhone }: { isRtl: boolean; isPhone: boolean }) {
  if (side === 'top' || side === 'bottom') return side
  if (isPhone) return 'bottom'
  return isRtl ? MIRRORED[side] : side
}
