import { expect, test, vi } from 'vitest'
import { retryAction } from './retryAction'

test('"Try again" in an old notice does not undo a newer change', () => {
  const [first, other, second] = [vi.fn(), vi.fn(), vi.fn()]
  const notices = [retryAction('a', first), retryAction('b', other), retryAction('a', second)]
  for (const { action } of notices) action.onClick()
  expect(first).not.toHaveBeenCalled()
  expect(other).toHaveBeenCalledOnce()
  expect(second).toHaveBeenCalledOnce()
})
