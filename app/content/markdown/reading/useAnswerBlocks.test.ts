// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { visibleText } from '../testing/visibleText'
import { useAnswerBlocks } from './useAnswerBlocks'

afterEach(() => vi.useRealTimers())

test.each([
  ['list items', '- a\n'.repeat(8000)],
  ['code blocks', '```\na\n```\n'.repeat(3000)],
])('thousands of %s are drawn over several frames, and none is lost', (_name, text) => {
  // Comes first because the composable requests its next frame while it is being created.
  vi.useFakeTimers()
  const blocks = effectScope().run(() =>
    useAnswerBlocks({ text: () => text, isComplete: () => true, gatherMs: () => 24 }),
  )!
  const shown = () => visibleText(blocks.value).split('a').length
  const all = text.split('a').length
  expect(shown()).toBeLessThan(all / 2)
  vi.runAllTimers()
  // An item weighs 19 and a code block 204, so both texts pass the 120,000 limit, and the count
  // includes the tail shown as plain source.
  expect(shown()).toBe(all)
})
