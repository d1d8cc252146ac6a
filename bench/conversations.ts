import type { Page } from '@playwright/test'

/** Opens a conversation from the list, and waits until messages are painted that weren't there before. */
export async function openConversation(page: Page, id: string) {
  const link = page.locator(`[data-conversation-id="${id}"] a`)
  await link.evaluate((element) => {
    const before = new Set(document.querySelectorAll('[data-message-id]'))
    ;(element as HTMLElement).click()
    return new Promise<void>((done) => {
      requestAnimationFrame(function look() {
        const isThere = [...document.querySelectorAll('[data-message-id]')].some((row) => !before.has(row))
        if (isThere) requestAnimationFrame(() => setTimeout(done))
        else requestAnimationFrame(look)
      })
    })
  })
}

/** Scrolls a list, fast at first, by `speed` pixels a frame. Answers how many rows stood in the page at most. */
export const fling = (page: Page, selector: string, speed: number): Promise<number> =>
  page.evaluate(
    ([wanted, pixels]) => {
      const list = document.querySelector(wanted)!
      let by = pixels
      let rows = 0
      return new Promise<number>((done) => {
        requestAnimationFrame(function step() {
          rows = Math.max(rows, list.querySelectorAll('[data-index]').length)
          list.scrollTop += by
          by *= 0.98
          if (Math.abs(by) > 2) requestAnimationFrame(step)
          else done(rows)
        })
      })
    },
    [selector, speed] as const,
  )
