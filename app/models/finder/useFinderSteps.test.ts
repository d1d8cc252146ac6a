import { afterEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { useFinderSteps } from './useFinderSteps'

afterEach(() => vi.useRealTimers())

test('two quick choices advance once, and going back cancels a pending advance', () => {
  vi.useFakeTimers()
  const { step, answers, choose, goTo } = useFinderSteps({ isOpen: ref(true) })
  choose('everyday')
  choose('coding')
  vi.runAllTimers()
  expect(step.value).toBe(1)

  choose('relaxed')
  goTo(0)
  vi.runAllTimers()
  expect(step.value).toBe(0)
  expect(answers.value).toEqual({ focus: 'coding', rigor: 'relaxed' })
})
