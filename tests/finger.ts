import type { Locator, Page } from '@playwright/test'

/** One finger on the glass, through the browser's own input pipeline: it scrolls, taps and holds for real. */
export async function putFinger(page: Page, on: Locator, place: { x?: number; y?: number } = {}) {
  const session = await page.context().newCDPSession(page)
  const box = (await on.boundingBox())!
  const at = { x: box.x + (place.x ?? box.width / 2), y: box.y + (place.y ?? box.height / 2) }
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd') =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ ...at }] })
  await send('touchStart')
  return {
    async move(dx: number, dy: number, steps = 12) {
      for (let step = 0; step < steps; step++) {
        at.x += dx / steps
        at.y += dy / steps
        await send('touchMove')
      }
    },
    lift: () => send('touchEnd'),
  }
}
