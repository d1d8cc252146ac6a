import type { JellyMotionPreset, Point } from '../jellyMotion'

export type JellyStateKey =
  | 'thinking'
  | 'searching'
  | 'eating'
  | 'speaking'
  | 'experimenting'
  | 'working'
  | 'sleeping'
  | 'dancing'
  | 'pointing-left'
  | 'pointing-right'
  | 'pointing-up'
  | 'pointing-down'
  | 'pointing-two-right'
  | 'pointing-two-left'
  | 'waving'
  | 'presenting'
  | 'reading'
  | 'confused'
  | 'leading'
  | 'handshake-right'
  | 'handshake-left'

export interface JellyStateSpec extends JellyLook {
  key: JellyStateKey
  label: string
  blurb: string
}

/** How the mascot looks and moves. Everything that moves is a function of the time in seconds. */
export interface JellyLook {
  key: string
  program: JellyMotionPreset
  /** One eye open and one winking, both open, or both closed. */
  face: 'default' | 'both-open' | 'sleep'
  mouth: 'smile' | 'none'
  pupilBias?: Point
  viewBox?: string
  hideEye?: boolean
  custom?: JellyCustomBody
  arms?: JellyArm[]
  /** Parts that ride with the body. */
  props: JellyProp[]
  /** Parts that stay where they are while the body floats. */
  worldProps?: JellyProp[]
  occludeBell?: JellyOccluder[]
  occludeTent?: JellyOccluder[]
  /** The time of the still image, in seconds. */
  freezeT: number
}

export type JellyProp = (
  | { tag: 'path'; d: string }
  | { tag: 'circle'; cx: number; cy: number; r: number }
) & {
  /** Stroke width. */
  sw?: number
  fill?: boolean
  evenodd?: boolean
  transform?: string
  opacity?: number
  anim?: (t: number) => JellyPropFrame
}

export interface JellyPropFrame {
  transform?: string
  opacity?: number
  d?: string
}

/** A limb in the place of a tentacle. */
export interface JellyArm {
  /** The tentacle that it replaces. */
  hide: number
  pts: readonly Point[]
  w: number
  /** Radius of a ball at the tip. */
  ball?: number
  /** Length of a pointed fingertip. */
  point?: number
  layer?: 'over'
  /** Radians reached at the tip. */
  sway: (t: number) => number
  bendPow?: number
  attach?: JellyProp[]
}

/** Cut out of what is behind it; it may follow one of the state's props. */
export interface JellyOccluder {
  d: string
  follow?: number
}

/** A state drawn as one picture, with a place for the live eye. */
export interface JellyCustomBody {
  body: string[]
  glass: string
  eyeTransform: string
}
