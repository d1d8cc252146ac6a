import { expect, test } from 'vitest'
import { missingFunctions } from './oldestBrowsers.ts'

test('functions are missing that came after the oldest browsers, and those alone', () => {
  const missing = missingFunctions()
  expect(missing).toEqual(
    expect.arrayContaining(['URL.canParse', 'AbortSignal.any', 'Set.prototype.union', 'WebTransport']),
  )
  expect(missing).not.toContain('Array.prototype.at')
  // Not every current browser has it, so whoever uses it asks first.
  expect(missing).not.toContain('Navigator.prototype.share')
})
