import { expect, test } from 'vitest'
import { toBatches } from './toBatches'

test('only the runs that changed are new', () => {
  const before = toBatches([...'abcde'], 2)
  const after = toBatches([...'abxdefg'], 2, before)
  expect(after.map((run) => run.join(''))).toEqual(['ab', 'xd', 'ef', 'g'])
  expect(after.map((run, index) => run === before[index])).toEqual([true, false, false, false])
})
