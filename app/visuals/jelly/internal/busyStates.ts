import type { Point } from '../jellyMotion'
import { bump, clamp01, inAndOut, phase, rotate, scaleAbout, translate, wave } from './accents'
import * as drawings from './drawings'
import type { JellyProp, JellyPropFrame, JellyStateSpec } from './JellyStateSpec'
import { JELLY_CALM_PROGRAM, JELLY_LEAN_PROGRAM } from './motionPrograms'
import { filled, line, ring, roundedBox, stroked } from './shapes'

/** Room for what hangs beside and above the head. */
export const SKY_VIEW_BOX = '-60 -140 950 1070'

export const thinking: JellyStateSpec = {
  key: 'thinking',
  label: 'Thinking',
  blurb:
    'Both eyes up at the thought bubble beside the head, a slanted "hmm" mouth, cloud breathing on its trail rings.',
  program: JELLY_CALM_PROGRAM,
  face: 'both-open',
  mouth: 'none',
  pupilBias: [8, -13],
  viewBox: SKY_VIEW_BOX,
  props: [
    filled(drawings.THOUGHT_CLOUD, {
      evenodd: true,
      anim: (t) => ({ transform: translate(0, 4 * wave(t, 3.4)) }),
    }),
    filled(ring([695.9, 750.4, 92.7, 146.6], 16), {
      evenodd: true,
      anim: (t) => ({ opacity: 0.5 + 0.45 * wave(t, 3.4, -1.1) }),
    }),
    filled(ring([663.9, 701.8, 142.7, 180.5], 13), {
      evenodd: true,
      anim: (t) => ({ opacity: 0.5 + 0.45 * wave(t, 3.4, -2.1) }),
    }),
    filled(drawings.PONDERING_MOUTH),
  ],
  freezeT: 1.2,
}

const lensMotion = (t: number) =>
  `${translate(10 * wave(t, 3.2), 0)} ${rotate(4 * wave(t, 3.2, 0.5), [250, 302])}`
const withLens = (t: number) => ({ transform: lensMotion(t) })

export const searching: JellyStateSpec = {
  key: 'searching',
  label: 'Searching',
  blurb: 'Magnifier over the eye, the magnified pupil scanning while the body leans and holds.',
  program: JELLY_LEAN_PROGRAM,
  face: 'default',
  mouth: 'smile',
  hideEye: true,
  props: [
    stroked(line([176, 374], [96, 462]), 34, withLens),
    { tag: 'circle', cx: 250, cy: 302, r: 96, sw: 28, anim: withLens },
    filled(ring([200.5, 299.5, 252.5, 351.5], 31.5), {
      evenodd: true,
      anim: (t) => ({
        transform: `${lensMotion(t)} ${translate(8 * wave(t, 2.7), 6 * wave(t, 1.9, 1))}`,
      }),
    }),
    stroked('M296 246Q314 256 320 276', 14, (t) => ({
      ...withLens(t),
      opacity: Math.max(0, wave(t, 4.6)) ** 6,
    })),
  ],
  freezeT: 2,
}

function chew(t: number) {
  const gulp = bump(phase(t, 4.8), 0.62, 0.06)
  const pivot: Point = [377.5, 392.2]
  return {
    transform: `${translate(0, 2.5 * gulp)} ${rotate(2.2 * wave(t, 1.1), [...pivot])} ${scaleAbout(pivot, 1 - 0.06 * gulp)}`,
  }
}

export const eating: JellyStateSpec = {
  key: 'eating',
  label: 'Eating',
  blurb:
    'Caught one — a fish clamped crosswise in the bite, X-eyed, chewing wobble, the odd gulp drawing it in.',
  program: { ...JELLY_CALM_PROGRAM, pulse: 0.015, thrustT: 2.3 },
  face: 'default',
  mouth: 'none',
  pupilBias: [-4, 8],
  props: [filled(drawings.FISH, { evenodd: true, anim: chew }), filled(drawings.FISH_EYE, { anim: chew })],
  occludeBell: [{ d: drawings.FISH_SHAPE, follow: 0 }],
  occludeTent: [{ d: drawings.FISH_SHAPE, follow: 0 }],
  freezeT: 0.28,
}

const burst = (i: number) => (t: number) => {
  const p = phase(t, 3.2)
  return {
    opacity: clamp01((p - 0.02 - 0.015 * i) / 0.05) * clamp01((0.36 - p) / 0.1),
    transform: scaleAbout([470, 0], 0.72 + 0.32 * clamp01(p / 0.3), 1),
  }
}

/** The path of the speech bubble. */
function flight(t: number): JellyPropFrame {
  const p = phase(t, 3.2)
  if (p < 0.06 || p > 0.78) return { transform: translate(478, 434), opacity: 0 }
  const n = (p - 0.06) / 0.66
  const x = 478 + 252 * (1 - (1 - n) ** 2)
  const y = 434 - 26 * Math.sin(Math.min(1, 1.15 * n) * Math.PI)
  return {
    transform: `${translate(x, y)} ${rotate(8 + 14 * n)} scale(0.82)`,
    opacity: inAndOut(n, 0.1, 0.16),
  }
}

const droplet = (centre: number) => (t: number) => ({ opacity: bump(phase(t, 3.2), centre, 0.1) })

export const speaking: JellyStateSpec = {
  key: 'speaking',
  label: 'Speaking',
  blurb: 'Puckers up and blurts it out — burst lines, the payload sails off, a stray droplet.',
  program: JELLY_CALM_PROGRAM,
  face: 'default',
  mouth: 'none',
  pupilBias: [10, 0],
  props: [
    stroked('M410 400Q372 404 380 419Q384 429 404 426M412 434Q378 434 385 447Q390 456 410 450', 22, (t) => ({
      transform: scaleAbout([395, 425], 1 + 0.16 * bump(phase(t, 3.2), 0.05, 0.045)),
    })),
    stroked(line([470, 402], [532, 392]), 16, burst(0)),
    stroked(line([474, 426], [544, 424]), 16, burst(1)),
    stroked(line([470, 452], [528, 462]), 16, burst(2)),
    stroked(drawings.PAYLOAD, 22, flight),
    stroked(line([-4, -16], [20, 8]) + line([20, -16], [-4, 8]), 15, flight),
    stroked('M596 512Q606 520 598 530', 14, droplet(0.52)),
    stroked('M700 396Q708 386 718 390', 14, droplet(0.62)),
  ],
  occludeBell: [{ d: drawings.PAYLOAD_SHAPE, follow: 4 }],
  freezeT: 0.9,
}

const bubble = (box: Parameters<typeof ring>[0], anim: JellyProp['anim']) =>
  filled(ring(box, 11), { evenodd: true, anim })
const inFlask = (i: number) => (t: number) => ({ opacity: 0.55 + 0.4 * wave(t, 1.7 + 0.3 * i, 2 * i) })
const rising = (i: number) => (t: number) => {
  const n = phase(t / 3.4 + 0.36 * i, 1)
  return { transform: translate(0, 16 - 48 * n), opacity: inAndOut(n, 0.2, 0.25) }
}

export const experimenting: JellyStateSpec = {
  key: 'experimenting',
  label: 'Experimenting',
  blurb:
    'Goggles on, a tilted flask cupped in one limb — with a live eye, sloshing liquid and rising bubbles.',
  program: { ...JELLY_CALM_PROGRAM, swayA0: 1.8, bobA: 5, pulse: 0.01 },
  face: 'default',
  mouth: 'none',
  pupilBias: [-12, 4],
  viewBox: '85 105 810 800',
  custom: {
    body: [drawings.EXPERIMENTER],
    glass: drawings.EXPERIMENTER_GLASS,
    eyeTransform: 'translate(274.3 219.9) scale(0.732)',
  },
  props: [
    filled(drawings.EXPERIMENTER_WINK),
    filled(drawings.EXPERIMENTER_SMILE),
    filled(drawings.FLASK_LIQUID, { anim: (t) => ({ transform: translate(4 * wave(t, 2.3), 0) }) }),
    bubble([158.4, 194.9, 444.4, 480.6], inFlask(0)),
    bubble([199.2, 235.5, 488.2, 523.6], inFlask(1)),
    bubble([234.4, 260, 454.2, 479.8], inFlask(2)),
    bubble([168, 220.8, 161.9, 212.6], rising(0)),
    bubble([226, 270.8, 124.3, 168.1], rising(1)),
    bubble([217.8, 254.2, 220.2, 255.9], rising(2)),
  ],
  freezeT: 1,
}

const steam = (shift: number) => (t: number) => {
  const q = phase(t / 3 + shift, 1)
  return { transform: translate(0, -16 * q), opacity: 0.9 * inAndOut(q, 0.25, 0.3) }
}
const tick = (i: number) => (t: number) => {
  const p = phase(t, 5.2)
  return { opacity: clamp01((p - 0.12 - 0.2 * i) / 0.05) * clamp01((0.97 - p) / 0.05) }
}
const CHECKLIST = [46, 98, 150]
const NOTEBOOK = 'M74 740H270Q283 740 280 752L269 806H50L61 752Q64 740 74 740Z'
const LAPTOP_LID = roundedBox([470, 680, 596, 772], 20)
const LAPTOP_BASE = 'M456 772H712C726 782 728 798 716 804H452C440 798 442 782 456 772Z'

export const working: JellyStateSpec = {
  key: 'working',
  label: 'Working',
  blurb:
    'At the desk behind a laptop — pen scribbling in the notebook, checklist ticking itself off, coffee steaming.',
  program: { ...JELLY_CALM_PROGRAM, swayA0: 1.6, bobA: 4, pulse: 0.01 },
  face: 'default',
  mouth: 'smile',
  pupilBias: [4, 10],
  viewBox: '-60 -48 950 978',
  arms: [
    {
      hide: 0,
      pts: [
        [137, 508],
        [133, 556],
        [130, 600],
        [136, 640],
        [154, 668],
        [182, 684],
        [214, 690],
      ],
      w: 36,
      sway: (t) => 0.05 * wave(t, 0.85) + 0.03 * wave(t, 5.3),
      bendPow: 1.4,
      attach: [
        stroked(line([262, 628], [206, 726]), 20),
        filled(`${line([206, 726], [197, 747], [219, 742])}Z`, { sw: 8 }),
      ],
    },
    {
      hide: 5,
      pts: [
        [616, 508],
        [608, 556],
        [598, 610],
        [590, 668],
        [586, 730],
      ],
      w: 37,
      sway: (t) => 0.03 * wave(t, 4.1),
    },
  ],
  props: [],
  worldProps: [
    stroked(line([-50, 806], [870, 806]), 20),
    stroked(NOTEBOOK, 20),
    stroked(line([112, 762], [240, 762]) + line([106, 782], [234, 782]), 12),
    stroked(LAPTOP_LID, 24),
    { tag: 'circle', cx: 575, cy: 684, r: 15, sw: 14 },
    stroked(LAPTOP_BASE, 22),
    stroked('M800 714H862V790a16 16 0 0 1 -16 16H816a16 16 0 0 1 -16 -16Z', 22),
    stroked('M862 732C881 732 881 768 858 768', 16),
    stroked('M816 682C806 668 828 654 818 632', 12, steam(0)),
    stroked(line([842, 686], [842, 660]), 12, steam(0.5)),
    stroked(roundedBox([700, 848, 16, 212], 26), 22),
    stroked(line([734, 208], [706, 250], [768, 218]), 20),
    ...CHECKLIST.map((b) => stroked(roundedBox([720, 762, b, b + 34], 6), 14)),
    ...CHECKLIST.map((b, i) => stroked(line([725, b + 15], [734, b + 25], [751, b + 6]), 13, tick(i))),
    ...CHECKLIST.map((b) => stroked(line([778, b + 18], [826, b + 18]), 13)),
  ],
  occludeTent: [
    { d: 'M-60 802H890V930H-60Z' },
    { d: LAPTOP_LID },
    { d: 'M456 772H712C726 782 728 798 716 802H452C440 798 442 782 456 772Z' },
    { d: NOTEBOOK },
  ],
  freezeT: 2.6,
}
