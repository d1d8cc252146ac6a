/*
 * Gathers the separately defined states into one ordered list and derives a lookup by key from it.
 */
import { eating, experimenting, searching, speaking, thinking, working } from './internal/busyStates'
import {
  confused,
  dancing,
  handshakeLeft,
  handshakeRight,
  leading,
  presenting,
  reading,
  sleeping,
  waving,
} from './internal/gestureStates'
import type { JellyStateKey, JellyStateSpec } from './internal/JellyStateSpec'
import { pointingStates } from './internal/pointingStates'

export type { JellyStateKey, JellyStateSpec }

export const JELLY_STATES: readonly JellyStateSpec[] = [
  thinking,
  searching,
  eating,
  speaking,
  experimenting,
  working,
  sleeping,
  dancing,
  ...pointingStates,
  waving,
  presenting,
  reading,
  confused,
  leading,
  handshakeRight,
  handshakeLeft,
]

/**
 * Built from the list, so a state added there is found here too. If two states shared a key, the
 * later one would win.
 */
export const JELLY_STATE_TABLE = Object.fromEntries(
  JELLY_STATES.map((state) => [state.key, state]),
) as Record<JellyStateKey, JellyStateSpec>
