/*
 * Derives the body's motion settings for the states from the shared presets. Calm overrides the
 * float preset, sleep and held override calm, and handshake overrides held, so a value changed in
 * calm reaches the others wherever they don't set their own.
 */
import { JELLY_MOTION_PRESETS, type JellyMotionPreset } from '../jellyMotion'

export const JELLY_CALM_PROGRAM: JellyMotionPreset = {
  ...JELLY_MOTION_PRESETS.float,
  swayA0: 2.2,
  swayA1: 1,
  bobA: 6,
  bobA2: 3,
  driftA: 4,
  waveA: 0.09,
  dragC: 0.5,
  splayC: 0.008,
  look: 'rest',
}

export const JELLY_LEAN_PROGRAM = JELLY_MOTION_PRESETS.search

export const JELLY_SLEEP_PROGRAM: JellyMotionPreset = {
  ...JELLY_CALM_PROGRAM,
  swayA0: 1,
  swayT0: 8.5,
  swayA1: 0.5,
  swayT1: 12.1,
  bobA: 3,
  bobT: 6.5,
  bobA2: 1.5,
  bobT2: 9.7,
  driftA: 2,
  driftT: 14.3,
  thrustT: 5.6,
  waveA: 0.05,
  waveT: 4.2,
  waveK: 2.2,
  dragC: 0.35,
  splayC: 0.006,
  blink: false,
  pulse: 0.028,
}

/**
 * Written out in full, so changes to calm don't reach it. Its main periods fit one beat: 1.35 s
 * per bob, 2.7 per sway, 5.4 per drift.
 */
export const JELLY_DANCE_PROGRAM: JellyMotionPreset = {
  swayA0: 8.5,
  swayT0: 2.7,
  swayA1: 1.5,
  swayT1: 4.1,
  shape: 'tanh',
  bobA: 9,
  bobT: 1.35,
  bobA2: 3,
  bobT2: 2.7,
  driftA: 7,
  driftT: 5.4,
  thrustA: 0,
  thrustT: 1.35,
  waveA: 0.2,
  waveT: 1.8,
  waveK: 2.3,
  dragC: 0.66,
  splayC: 0.018,
  look: 'wander',
  blink: true,
  pulse: 0.02,
}

/** Calm enough to point at something. */
export const JELLY_HELD_PROGRAM: JellyMotionPreset = {
  ...JELLY_CALM_PROGRAM,
  swayA0: 1.4,
  bobA: 4.5,
  bobA2: 2,
  driftA: 2.5,
  waveA: 0.07,
}

export const JELLY_HANDSHAKE_PROGRAM: JellyMotionPreset = {
  ...JELLY_HELD_PROGRAM,
  swayA0: 0.8,
  swayA1: 0.4,
  bobA: 3,
  bobA2: 1.2,
  driftA: 1.2,
}
