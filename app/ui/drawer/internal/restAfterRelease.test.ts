import { expect, test } from 'vitest'
import { restAfterRelease } from './restAfterRelease'

const plain = { size: 400, rests: [0], closeThreshold: 0.25, canClose: true, velocity: 0 }
const stepped = { ...plain, rests: [0, 200] }

test.each([
  ['a short pull settles back', { ...plain, offset: 99 }, 0],
  ['a long pull closes', { ...plain, offset: 101 }, 'closed'],
  ['a flick closes', { ...plain, offset: 20, velocity: 0.5 }, 'closed'],
  ['pulled far, then pushed back', { ...plain, offset: 300, velocity: -1 }, 0],
  ['never closes what must stay', { ...plain, offset: 300, velocity: 3, canClose: false }, 0],
  ['goes to the nearer step', { ...stepped, offset: 120 }, 200],
  ['a flick up from the lower step opens fully', { ...stepped, offset: 150, velocity: -0.8 }, 0],
  ['below the lower step the rest of the way counts', { ...stepped, offset: 255 }, 'closed'],
])('%s', (_, release, rest) => {
  expect(restAfterRelease(release)).toBe(rest)
})
