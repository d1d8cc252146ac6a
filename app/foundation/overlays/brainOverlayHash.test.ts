import { expect, it } from 'vitest'
import { brainOverlayHash, parseBrainOverlayHash } from './brainOverlayHash'

it.each([
  ['#brains/atlas', 'atlas', null],
  ['#brains/atlas/', 'atlas', null],
  ['#brains/atlas/a/b', 'atlas', 'a/b'],
  [brainOverlayHash('a/b', '100%'), 'a/b', '100%'],
  ['#brains', null, null],
  ['#brains/', null, null],
  ['#brains//entry', null, null],
  ['#brains/%E0', null, null],
  ['#brains/atlas/%E0', null, null],
])('reads %s', (hash, brainId, entryId) => {
  expect(parseBrainOverlayHash(hash)).toEqual({ open: brainId !== null, brainId, entryId })
})
