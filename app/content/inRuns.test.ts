import { expect, test } from 'vitest'
import { inRuns } from './inRuns'

test('only the runs that changed are new', () => {
  const before = inRuns([...'abcde'], 2)
  const after = inRuns([...'abxdefg'], 2, before)
  expect(after.map((run) => run.join(''))).toEqual(['ab', 'xd', 'ef', 'g'])
  expect(after.map((run, index) => run === before[index])).toEqual([true, false, false, false])
})
