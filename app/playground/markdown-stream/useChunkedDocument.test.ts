/*
 * Plays a list of moves against a chunked feed under fake timers and checks the phase and text it
 * ends on. Two moves are added to the feed's own: wait runs out the timers, and leave stops the
 * effect scope.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useChunkedDocument } from './useChunkedDocument'

type Move = Exclude<keyof ReturnType<typeof useChunkedDocument>['operations'], 'load'> | 'wait' | 'leave'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

// The pattern of 24 characters is one chunk at the default size, the result of a single step from
// the start.
it.each<[Move[], string, RegExp]>([
  [['step'], 'paused', /^.{24}$/],
  [['start', 'pause', 'wait'], 'paused', /^.{24}$/],
  [['start', 'wait', 'step'], 'awaiting-final', /holiday\.$/],
  [['holdAtEnd', 'start'], 'complete', /holiday\.$/],
  [['complete', 'start'], 'streaming', /^.{24}$/],
  [['triggerFirstMismatch', 'wait'], 'paused', /\* \*\*\*B$/],
  [['start', 'triggerMathReset', 'wait'], 'paused', /\$\$Z =[^$]+\\text$/],
  [['triggerMathReset', 'reset', 'wait'], 'idle', /^$/],
  [['triggerMathReset', 'leave', 'wait'], 'streaming', /\$\$Z =$/],
])('%j ends as %s', (moves, phase, text) => {
  const scope = effectScope()
  const feed = scope.run(useChunkedDocument)!
  const operations = { ...feed.operations, wait: () => vi.runAllTimers(), leave: () => scope.stop() }
  for (const move of moves) operations[move]()
  expect(feed.phase.value).toBe(phase)
  expect(feed.streamedText.value).toMatch(text)
})
