import { type BrowserContext, test as base, expect } from '@playwright/test'

export * from '@playwright/test'

/** What the browser logs about requests that fail, as many tests want them to. */
const FAILED_REQUEST = /^(Failed to load resource|WebSocket connection)/

/**
 * Fails when a script of any page throws, leaves a rejection unhandled or logs an error, or when the page's
 * security policy blocks something. A test that provokes one takes it out of `pageErrors`.
 */
export const test = base.extend<{ pageErrors: string[] }>({
  pageErrors: [
    async ({ browser }, use) => {
      const errors: string[] = []
      const watch = (context: BrowserContext) => {
        context.on('weberror', (event) => errors.push(String(event.error())))
        context.on('console', (message) => {
          if (message.type() === 'error' && !FAILED_REQUEST.test(message.text())) errors.push(message.text())
        })
      }
      browser.on('context', watch)
      await use(errors)
      // Those that the test opened itself would run on beside the next tests.
      for (const context of browser.contexts()) await context.close()
      browser.off('context', watch)
      expect(errors).toEqual([])
    },
    { auto: true },
  ],
})
