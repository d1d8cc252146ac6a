/*
 * Checks the motion maths and the state table with plain numbers and strings, without rendering a
 * mascot. The first tests fix the rest pose, the gaze, the blinking and the baked keyframes. The
 * last group goes through the states, reading chosen values at `freezeT` and checking that arms,
 * tentacle roots and cut-outs fit together.
 */
import { describe, expect, test } from 'vitest'
import { bump, phase } from './internal/accents'
import { poseJellyArm } from './internal/poseJellyArm'
import {
  evaluateJellyFrame,
  JELLY_MOTION_PRESETS,
  JELLY_REST_FRAME,
  JELLY_TENTACLE_RIGS,
} from './jellyMotion'
import { bakeJellyKeyframes, parseViewBox } from './jellyPlayback'
import { JELLY_STATE_TABLE, JELLY_STATES, type JellyStateKey } from './jellyStates'

const { rest, float, swim } = JELLY_MOTION_PRESETS

/** Where the pupil is, beside its place at rest. */
function gaze(eyeD: string) {
  // The pupil is the path's second subpath; dropping its `M` leaves the starting point as the
  // first two numbers.
  const [x = 0, y = 0] = eyeD.split('Z')[1]!.slice(1).split(/[ a]/).map(Number)
  // The subpath starts 19.78 to the left of the pupil's centre, which rests at (253.37, 304.09).
  return [x + 19.78 - 253.37, y - 304.09]
}

test('at rest the mascot is the drawing itself', () => {
  expect(JELLY_REST_FRAME.bodyTransform).toBe(
    'translate(0.0 0.0) rotate(0.00 377 250) translate(377 420) scale(1.0000 1.0000) translate(-377 -420)',
  )
  expect(JELLY_REST_FRAME.tentacles.map(({ cx, cy }) => [Math.round(cx), Math.round(cy)])).toEqual([
    [38, 701],
    [135, 768],
    [237, 836],
    [516, 835],
    [617, 768],
    [715, 702],
  ])
  // Intensity 0 has to cancel even a lively preset and a gaze offset. `body` may differ from the
  // rest frame, so it just has to be there.
  expect(evaluateJellyFrame(swim, 12.3, 0, [9, 9])).toEqual({
    ...evaluateJellyFrame(rest, 12.3),
    body: expect.anything(),
  })
})

// The offset in the last row is 50 units long and comes out as 21 in the same direction, so that
// row covers the limit on the gaze.
test.each([
  { preset: float, t: 0, text: 'translate(2.3 6.6) rotate(3.57 377 250)', look: [10.1, 9.4] },
  { preset: swim, t: 1.7, text: 'translate(4.9 -23.6) rotate(1.27 377 250)', look: [3.9, -10] },
  { preset: rest, t: 0, offset: [30, 40] as const, text: 'translate(0.0 0.0)', look: [12.6, 16.8] },
])('the body and the gaze at $t s: $text', ({ preset, t, text, look, offset }) => {
  const frame = evaluateJellyFrame(preset, t, 1, offset)
  expect(frame.bodyTransform).toContain(text)
  const [x, y] = gaze(frame.eyeD)
  expect(x).toBeCloseTo(look[0]!, 1)
  expect(y).toBeCloseTo(look[1]!, 1)
})

// 2.05 and 2.45 fall inside the two halves of a double blink and 2.2 in the gap between them.
test('blinks once or twice in a cycle, and only in full motion', () => {
  const isShut = (t: number, k = 1) => evaluateJellyFrame(float, t, k).blink
  expect([2.05, 2.2, 2.45, 2.6].map((t) => isShut(t))).toEqual([true, false, true, false])
  expect(isShut(2.05, 0.5)).toBe(false)
})

test('a baked loop ends where it begins, and the scenery moves the other way', () => {
  const { ramp, loop, loopInv } = bakeJellyKeyframes(float, parseViewBox('-60 -48 874 978'), 978, 3)
  expect([ramp.length, loop.length, loop.at(-1)!.offset]).toEqual([43, 920, 1])
  expect(loop.at(-1)!.transform).toBe(loop[0]!.transform)
  // The ramp has to start from the untransformed body, or the mascot would jump as it begins to
  // move.
  expect(ramp[0]!.transform).toBe('matrix(1.000000, 0.000000, 0.000000, 1.000000, 0.0000, 0.0000)')
  // At 978 px a pixel is an artwork unit, 112 to the right and 48 down.
  const [x, y] = transformed([500, 600], loopInv[100]!.transform)
  // The view box is 874 wide where 978 is available, which leaves 52 on either side: 60 + 52 =
  // 112. Undoing a keyframe and then applying it must bring the point back to its place.
  const [shownX, shownY] = transformed([x + 112, y + 48], loop[100]!.transform)
  expect(shownX).toBeCloseTo(612, 1)
  expect(shownY).toBeCloseTo(648, 1)
})

function transformed([x, y]: [number, number], matrix: string): [number, number] {
  // `slice(7, -1)` strips `matrix(` and the closing bracket.
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = matrix.slice(7, -1).split(', ').map(Number)
  return [a * x + c * y + e, b * x + d * y + f]
}

describe('the 21 states', () => {
  const armSway = (key: JellyStateKey, arm = 0) => {
    const { arms, freezeT } = JELLY_STATE_TABLE[key]
    return arms![arm]!.sway(freezeT)
  }
  // `part` counts through `props` first and then `worldProps`, so 0 for dancing, which has no
  // props, is its first arc.
  const prop = (key: JellyStateKey, part: number) => {
    const { props, worldProps = [], freezeT } = JELLY_STATE_TABLE[key]
    return [...props, ...worldProps][part]!.anim!(freezeT)
  }

  // In the first row 0.05 * wave(2.2, 2.6) is about -0.041 and the jab at its peak adds 0.16,
  // which leaves 0.119. In the second row that arm isn't jabbing yet, so just the idle 0.041
  // remains.
  test.each([
    ['pointing-left jabs', () => armSway('pointing-left'), 0.119],
    ['the second of two arms waits', () => armSway('pointing-two-right', 1), 0.04],
    ['waving at its widest', () => armSway('waving'), 0.38],
    ['a payload in flight', () => prop('speaking', 4).transform!.slice(10, 21), '618.6 409.7'],
    ['speaking, a burst line', () => prop('speaking', 1).opacity, 0.79],
    ['working, the first steam', () => prop('working', 8).opacity, 0.4],
    ['working, the second tick', () => prop('working', 16).opacity, 1],
    ['working, the third tick', () => prop('working', 17).opacity, 0],
    ['sleeping, the letter that comes', () => prop('sleeping', 2).opacity, 0.08],
    ['dancing, an arc behind the lean', () => prop('dancing', 0).opacity, 0.15],
    ['confused, a mark popped up', () => bump(phase(1.55, 4.6), 0.32, 0.11), 0.98],
  ])('stand still at their telling moment: %s', (_, read, expected) => {
    // Numbers are compared without their sign, which for an arm depends on its side.
    const value = read()
    if (typeof expected === 'string') expect(value).toBe(expected)
    else expect(Math.abs(Number(value))).toBeCloseTo(expected, 2)
  })

  test('every arm grows from the tentacle that it replaces, and every cut-out follows a part', () => {
    expect(JELLY_STATES).toHaveLength(21)
    for (const { arms = [], props, occludeBell = [], occludeTent = [] } of JELLY_STATES) {
      for (const arm of arms) {
        const [x, y] = JELLY_TENTACLE_RIGS[arm.hide]!.root
        expect(Math.hypot(arm.pts[0]![0] - x, arm.pts[0]![1] - y)).toBeLessThan(1)
        // Rounding can leave a tiny negative shift that prints as `-0.0`.
        expect(poseJellyArm(arm, 1, 0).attachTransform).toMatch(
          /^translate\(-?0\.0 -?0\.0\) rotate\(-?0\.00 /,
        )
      }
      // `paintJelly` moves a cut-out with its prop's frame, so one that follows a prop without
      // `anim` would stand still.
      for (const { follow } of [...occludeBell, ...occludeTent])
        if (follow !== undefined) expect(props[follow]?.anim).toBeDefined()
    }
  })
})
