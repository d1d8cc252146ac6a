import { expect, test } from 'vitest'
import { indexTickWeights } from './indexTickWeights'

test.each([
  ['nothing in focus', { onScreen: [], reading: -1, pointer: -1 }, [0, 0, 0, 0, 0, 0, 0]],
  ['what is on screen', { onScreen: [3, 2], reading: -1, pointer: -1 }, [0, 1, 2, 2, 1, 0, 0]],
  ['what is read', { onScreen: [], reading: 3, pointer: -1 }, [0, 1, 2, 3, 2, 1, 0]],
  ['what is pointed at', { onScreen: [0], reading: -1, pointer: 5 }, [2, 1, 0, 1, 2, 3, 2]],
])('%s', (_, focus, weights) => {
  expect([0, 1, 2, 3, 4, 5, 6].map(indexTickWeights(focus))).toEqual(weights)
})
