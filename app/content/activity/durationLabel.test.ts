import { expect, it } from 'vitest'
import { formatDurationLabel } from './durationLabel'

it.each([
  [400, 'seconds-short:1'],
  [59_400, 'seconds-short:59'],
  [59_600, 'minutes-short:1'],
  [75_000, 'minutes-seconds-short:1,15'],
  [0, null],
  [-5, null],
  [Number.POSITIVE_INFINITY, null],
  [null, null],
])('names %s ms', (milliseconds, label) => {
  expect(formatDurationLabel(milliseconds, (key, values) => `${key}:${Object.values(values)}`)).toBe(label)
})
