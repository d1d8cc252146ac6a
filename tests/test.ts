import {
  type BrowserContext,
  test as base,
  chromium,
  expect,
  type Locator,
  type Page,
} from '@playwright/test'

export * from '@playwright/test'

/** What the browser logs about requests that fail, as many tests want them to. */
const FAILED_REQUEST = /^(Failed to load resource|WebSocket connection)/

/** A person's press lasts, and what the page does meanwhile may close or move what is pressed. */
const PRESS_MS = 90
const PRESSES = ['click', 'press', 'keyboardPress', 'mouseClick']
type Send = (call: { method: string; params: object }) => void

// Changed below the public methods, so that errors still name the test's line.
const { _connection: browsers } = chromium as unknown as { _connection: { onmessage: Send } }
const send = browsers.onmessage
browsers.onmessage = (call) =>
  send(PRESSES.includes(call.method) ? { ...call, params: { delay: PRESS_MS, ...call.params } } : call)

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

/** A button of the page, or of a part of it. */
export const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })

/** A press by screen reader, voice or switch control: they focus the control first. */
export async function pressByEar(control: Locator) {
  await control.focus()
  await expect(control).toBeFocused()
  await control.evaluate((element: HTMLElement) => {
    element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, cancelable: true }))
    element.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
    element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 }))
  })
}
