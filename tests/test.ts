import { type BrowserContext, test as base, expect, type Page } from '@playwright/test'

export * from '@playwright/test'

/** What the browser logs about requests that fail, as many tests want them to. */
const FAILED_REQUEST = /^(Failed to load resource|WebSocket connection)/

type Press = (this: unknown, ...args: unknown[]) => Promise<void>
const PRESS_MS = 90
let isHolding = false

/** A person's press lasts, and what the page does meanwhile may close or move what is pressed. */
function holdPresses(page: Page) {
  if (isHolding) return
  isHolding = true
  const body = page.locator('body')
  const presses = [
    { on: body, name: 'click', options: 0 },
    { on: body, name: 'press', options: 1 },
    { on: page.keyboard, name: 'press', options: 1 },
    { on: page.mouse, name: 'click', options: 2 },
  ]
  for (const { on, name, options } of presses) {
    const methods: Record<string, Press> = Object.getPrototypeOf(on)
    const press = methods[name]!
    methods[name] = function (...args) {
      args[options] = { delay: PRESS_MS, ...(args[options] as object) }
      return press.apply(this, args)
    }
  }
}

/**
 * Fails when a script of any page throws, leaves a rejection unhandled or logs an error, or when the page's
 * security policy blocks something. A test that provokes one takes it out of `pageErrors`.
 */
export const test = base.extend<{ pageErrors: string[] }>({
  pageErrors: [
    async ({ browser }, use) => {
      const errors: string[] = []
      const watch = (context: BrowserContext) => {
        context.on('page', holdPresses)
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
