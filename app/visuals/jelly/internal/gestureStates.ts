/*
 * Describes mascot states as plain data plus small functions of time: a motion program for the
 * body, a face, arms that stand in for tentacles, and props. The functions keep no state, so the
 * same t gives the same pose, both in a running animation and at `freezeT`, the moment picked for
 * a still picture. Arms come from the `arm` helper, and a left arm is often the right one passed
 * through `mirrored`. Sways are angles in radians with y pointing down, so for arms that reach
 * outwards a positive sway lifts the left hand and a negative one the right.
 */
import type { Point } from '../jellyMotion'
import { bump, clamp01, inAndOut, phase, translate, wave } from './accents'
import { SKY_VIEW_BOX } from './busyStates'
import * as drawings from './drawings'
import type { JellyArm, JellyProp, JellyStateSpec } from './JellyStateSpec'
import {
  JELLY_CALM_PROGRAM,
  JELLY_DANCE_PROGRAM,
  JELLY_HANDSHAKE_PROGRAM,
  JELLY_HELD_PROGRAM,
  JELLY_SLEEP_PROGRAM,
} from './motionPrograms'
import { filled, line, mirrored, roundedBox, stroked } from './shapes'

/**
 * Indices of the outermost tentacles in the rig table, which the arm replaces. The arm's first
 * point has to lie within one unit of that tentacle's root, or the limb would seem detached.
 */
const LEFT = 0
const RIGHT = 5
/**
 * `more` is spread last, so a state can override the width or the layer. `sway` has no default and
 * must be given.
 */
const arm = (
  hide: number,
  pts: readonly Point[],
  more: Partial<JellyArm> & Pick<JellyArm, 'sway'>,
): JellyArm => ({
  hide,
  pts,
  w: 36,
  layer: 'over',
  ...more,
})

export const sleeping: JellyStateSpec = {
  key: 'sleeping',
  label: 'Sleeping',
  blurb: 'Lids down, deep slow breathing, a trail of z z z drifting up and away beside the head.',
  program: JELLY_SLEEP_PROGRAM,
  face: 'sleep',
  mouth: 'smile',
  viewBox: SKY_VIEW_BOX,
  props: drawings.SLEEP_LETTERS.map((d, i) =>
    filled(d, {
      anim: (t) => {
        // The letters share a 4.2 s cycle and start about a third of it apart, so they follow one
        // another. At t = 1.5 the third letter has n = 1.5 / 4.2 + 0.66 - 1 = 0.017: it has hardly
        // risen and its opacity is about 0.08. The fades at both ends hide the jump back when n
        // wraps to 0.
        const n = phase(t / 4.2 + 0.33 * i, 1)
        return { transform: translate(6 * n, -16 * n), opacity: inAndOut(n, 0.22, 0.28) }
      },
    }),
  ),
  freezeT: 1.5,
}

/**
 * Follows the body's dance: 2.7 s is also `swayT0` of the dance program, and a change to one has
 * to go with the other. The tanh flattens the peaks of the wave into a hold, and the division by
 * tanh(2.4) brings the extremes back to -1 and 1.
 */
const lean = (t: number) => Math.tanh(2.4 * wave(t, 2.7, 0.7)) / Math.tanh(2.4)
/**
 * One brightness per pair of arcs, as arc i uses entry floor(i / 2); a seventh arc would have none
 * and throw. The outer two answer opposite leans: at t = 0.2 the lean is about 0.99, so the first
 * stays at its floor of 0.15 while the third is near 1.
 */
const swings = [
  (t: number) => 0.15 + 0.85 * clamp01(-lean(t)),
  (t: number) => 0.2 + 0.8 * Math.abs(wave(t, 1.35)),
  (t: number) => 0.15 + 0.85 * clamp01(lean(t)),
]

/**
 * The raised arm waves with a period of 1.35 s, two waves to one full sway of the body, so both
 * stay on the same beat.
 */
export const dancing: JellyStateSpec = {
  key: 'dancing',
  label: 'Dancing',
  blurb: 'Big held leans on a beat, one tentacle up and waving, motion arcs flashing with each swing.',
  program: JELLY_DANCE_PROGRAM,
  face: 'default',
  mouth: 'smile',
  viewBox: '-95 -48 985 978',
  arms: [
    arm(
      LEFT,
      [
        [137, 508],
        [112, 521],
        [84, 529],
        [54, 531],
        [24, 530],
        [-2, 534],
        [-28, 540],
      ],
      { ball: 38, sway: (t) => 0.3 * wave(t, 1.35) },
    ),
  ],
  props: [],
  worldProps: drawings.MOTION_ARCS.map((d, i) =>
    filled(d, { anim: (t) => ({ opacity: swings[Math.floor(i / 2)]!(t) }) }),
  ),
  freezeT: 0.2,
}

/**
 * A `bendPow` below the default of 1.2 lets the bend start nearer the root: halfway along, 0.5 **
 * 0.9 passes on 54% of the sway against 44%. The still is taken at a quarter of the 1.2 s period,
 * where the sway is at its full 0.38.
 */
export const waving: JellyStateSpec = {
  key: 'waving',
  label: 'Waving',
  blurb: 'Arm up past the bell, swinging a full hello — the greeting and the goodbye.',
  program: { ...JELLY_CALM_PROGRAM, swayA0: 2.8 },
  face: 'default',
  mouth: 'smile',
  pupilBias: [6, -8],
  viewBox: '-60 -48 900 978',
  arms: [
    arm(
      RIGHT,
      [
        [616, 508],
        [611, 552],
        [619, 596],
        [650, 628],
        [692, 640],
        [732, 624],
        [760, 592],
        [778, 548],
        [782, 502],
        [776, 458],
      ],
      { ball: 34, sway: (t) => 0.38 * wave(t, 1.2), bendPow: 0.9 },
    ),
  ],
  props: [],
  freezeT: 0.3,
}

/**
 * The sways have opposite signs so that both hands rise and sink together; the 0.4 shift keeps
 * them from moving in perfect unison.
 */
export const presenting: JellyStateSpec = {
  key: 'presenting',
  label: 'Presenting',
  blurb: 'Both arms out and open — ta-da — both eyes up, chest a little proud.',
  program: { ...JELLY_CALM_PROGRAM, bobA: 7, pulse: 0.016 },
  face: 'both-open',
  mouth: 'smile',
  pupilBias: [0, -4],
  arms: [
    arm(
      LEFT,
      [
        [137.8, 508],
        [142, 548],
        [134, 586],
        [108, 610],
        [72, 616],
        [36, 600],
        [6, 572],
        [-12, 532],
        [-20, 500],
      ],
      { ball: 36, sway: (t) => 0.07 * wave(t, 3.1) },
    ),
    arm(
      RIGHT,
      [
        [616, 508],
        [612, 548],
        [620, 586],
        [646, 610],
        [682, 616],
        [718, 600],
        [748, 572],
        [766, 532],
        [774, 500],
      ],
      { ball: 36, sway: (t) => -0.07 * wave(t, 3.1, 0.4) },
    ),
  ],
  props: [],
  freezeT: 0.8,
}

/** Held open towards the viewer; `side` is 1 in the right hand. */
function openBook(x0: number, side: 1 | -1): JellyProp[] {
  // `v` counts from the spine at `x0`, the resting x of the hand. The book is drawn there once and
  // the arm's `attachTransform` then carries it along, so `x0` must match the arm's last point.
  const at = (v: number, y: number): Point => [x0 + side * v, y]
  const cover = [at(0, 640), at(-70, 612), at(-70, 528), at(0, 548), at(70, 528), at(70, 612)]
  return [
    stroked(`${line(...cover)}Z`, 16),
    stroked(line(at(0, 548), at(0, 640)), 12),
    stroked(line(at(-52, 556), at(-18, 570)) + line(at(-52, 580), at(-18, 594)), 10),
    stroked(line(at(18, 570), at(52, 556)) + line(at(18, 594), at(52, 580)), 10),
  ]
}

/**
 * Ends at x = 752, which `openBook` receives as its spine for the right hand. The mirrored arm
 * ends at 753.8 - 752 = 1.8, hence the other call; moving the last point means changing both
 * numbers.
 */
const READING_ARM: Point[] = [
  [616, 508],
  [612, 548],
  [614, 586],
  [628, 614],
  [654, 632],
  [688, 640],
  [722, 646],
  [752, 648],
]

export const reading: JellyStateSpec = {
  key: 'reading',
  label: 'Reading',
  blurb:
    'A book held open in each hand, both eyes down and scanning the lines — the terms, cover to cover, twice at once.',
  program: { ...JELLY_CALM_PROGRAM, swayA0: 1.6, bobA: 5, pulse: 0.014, look: 'wander' },
  face: 'both-open',
  mouth: 'smile',
  pupilBias: [0, 11],
  viewBox: '-100 -48 954 978',
  arms: [
    arm(RIGHT, READING_ARM, { sway: (t) => 0.045 * wave(t, 3.6), attach: openBook(752, 1) }),
    arm(LEFT, mirrored(READING_ARM), { sway: (t) => -0.045 * wave(t, 3.6, 0.7), attach: openBook(1.8, -1) }),
  ],
  props: [],
  freezeT: 5.5,
}

const OPEN_PALM: Point[] = [
  [616, 508],
  [612, 550],
  [616, 590],
  [636, 620],
  [668, 634],
  [704, 632],
  [736, 614],
  [758, 584],
]

/** Both hands open; `lift` is how far they go up with the gesture. */
const openPalms = (idle: number, lift: (t: number) => number) => [
  arm(RIGHT, OPEN_PALM, { ball: 34, sway: (t) => -(idle * wave(t, 3.4) + lift(t)) }),
  arm(LEFT, mirrored(OPEN_PALM), { ball: 34, sway: (t) => idle * wave(t, 3.4, 0.6) + lift(t) }),
]

/**
 * Shared by a question mark's hook and its dot: equal arguments keep the two together. At the peak
 * the mark is fully opaque and `height` units higher, and between pops it fades towards 0.3.
 */
const popMark = (centre: number, height: number) => (t: number) => {
  const popped = bump(phase(t, 4.6), centre, 0.16)
  return { opacity: 0.3 + 0.7 * popped, transform: translate(0, -height * popped) }
}

/**
 * Shrug and marks run on the same 4.6 s cycle, so their order holds: the lift peaks at 0.32 * 4.6
 * = 1.47 s, the large mark pops at 1.66 s and the small one at 2.58 s. The still at 1.55 s falls
 * between the first two, with both nearly at their peak.
 */
export const confused: JellyStateSpec = {
  key: 'confused',
  label: 'Confused',
  blurb:
    'Both palms open in a shrug — no idea — question marks popping over the head while the pupils roam after whatever went missing.',
  program: { ...JELLY_HELD_PROGRAM, look: 'wander' },
  face: 'both-open',
  mouth: 'none',
  pupilBias: [4, -6],
  viewBox: '-60 -176 874 1106',
  arms: openPalms(0.045, (t) => 0.3 * bump(phase(t, 4.6), 0.32, 0.11)),
  props: [
    stroked('M562 -98Q562 -158 620 -158Q678 -158 678 -102Q678 -64 636 -52L632 -32', 24, popMark(0.36, 8)),
    { tag: 'circle', cx: 630, cy: 16, r: 16, fill: true, anim: popMark(0.36, 8) },
    stroked('M204 -68Q204 -112 166 -112Q128 -112 128 -74Q128 -48 158 -40L160 -24', 17, popMark(0.56, 6)),
    { tag: 'circle', cx: 162, cy: 10, r: 12, fill: true, anim: popMark(0.56, 6) },
    filled(drawings.PONDERING_MOUTH),
  ],
  freezeT: 1.55,
}

const TIE = [
  stroked(roundedBox([360, 394, 456, 482], 6), 14),
  stroked(`${line([368, 482], [386, 482], [396, 500], [400, 606], [377, 650], [354, 606], [358, 500])}Z`, 14),
]
/**
 * An outline a little larger than the tie, cut from bell and tent so that their lines don't run
 * through it. It has no `follow`, so it stands still like the tie, which has no `anim`.
 */
const TIE_SHAPE = [
  {
    d: 'M360 442H394a8 8 0 0 1 8 8L410 488L414 608L377 668L340 608L344 488L352 450a8 8 0 0 1 8 -8Z',
  },
]
/**
 * Supplies `props` too: a `props` key written after the spread would drop the tie but keep its
 * cut-outs.
 */
const withTie = { props: TIE, occludeBell: TIE_SHAPE, occludeTent: TIE_SHAPE }

/**
 * The lift peaks at 0.4 * 5.2 = 2.08 s, which is why the still is taken at 2.1.
 */
export const leading: JellyStateSpec = {
  key: 'leading',
  label: 'Leading',
  blurb:
    'A slim tie and both palms open toward the team below — the account at the root of the tree, ushering everyone in.',
  program: { ...JELLY_HELD_PROGRAM, bobA: 5, pulse: 0.014 },
  face: 'both-open',
  mouth: 'smile',
  pupilBias: [0, 6],
  arms: openPalms(0.04, (t) => 0.14 * bump(phase(t, 5.2), 0.4, 0.1)),
  ...withTie,
  freezeT: 2.1,
}

const OFFERED_HAND: Point[] = [
  [616, 508],
  [612, 552],
  [616, 594],
  [636, 628],
  [672, 646],
  [716, 648],
  [758, 640],
  [798, 626],
]
/**
 * A slow idle sway plus quick 0.55 s pumps, which the bump lets through around 0.36 * 5.6 = 2.02 s
 * of the cycle. The two partners pass opposite sides, so their hands go up and down together, but
 * this holds only while both run on the same clock: a random start from `desync` would put them
 * out of step.
 */
const shake = (side: number) => (t: number) =>
  side * (0.03 * wave(t, 3.1) + 0.16 * bump(phase(t, 5.6), 0.36, 0.14) * wave(t, 0.55))

export const handshakeRight: JellyStateSpec = {
  key: 'handshake-right',
  label: 'Handshake (right)',
  blurb:
    "The organization's side of the deal: tie on, right arm out level, hand meeting its partner's — three pumps, then the hold.",
  program: JELLY_HANDSHAKE_PROGRAM,
  face: 'default',
  mouth: 'smile',
  pupilBias: [12, 4],
  viewBox: '-60 -48 964 978',
  arms: [arm(RIGHT, OFFERED_HAND, { ball: 34, sway: shake(-1), bendPow: 1.3 })],
  ...withTie,
  freezeT: 2,
}

/**
 * Mirror image of the right partner, view box included: the right edge at 904 turns into 753.8 -
 * 904, about -150. A new view box or `freezeT` in one state calls for the matching change in the
 * other.
 */
export const handshakeLeft: JellyStateSpec = {
  key: 'handshake-left',
  label: 'Handshake (left)',
  blurb:
    "Zorvan's side of the deal: both eyes on the partner, left arm out level to meet the hand — the same pumps, in step.",
  program: JELLY_HANDSHAKE_PROGRAM,
  face: 'both-open',
  mouth: 'smile',
  pupilBias: [-12, 4],
  viewBox: '-150 -48 964 978',
  arms: [arm(LEFT, mirrored(OFFERED_HAND), { ball: 34, sway: shake(1), bendPow: 1.3 })],
  props: [],
  freezeT: 2,
}
