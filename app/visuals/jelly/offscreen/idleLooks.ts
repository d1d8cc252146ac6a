import type { JellyLook } from '../internal/JellyStateSpec'
import { JELLY_MOTION_PRESETS } from '../jellyMotion'
import { JELLY_STATE_TABLE, type JellyStateKey } from '../jellyStates'

export type IdleLookKey = JellyStateKey | 'float'

/** Looks contain functions and can't be posted to a worker, so it gets a key. */
export const IDLE_LOOKS: Record<IdleLookKey, JellyLook> = {
  ...JELLY_STATE_TABLE,
  float: {
    key: 'float',
    program: JELLY_MOTION_PRESETS.float,
    face: 'default',
    mouth: 'smile',
    props: [],
    freezeT: 0,
  },
}
