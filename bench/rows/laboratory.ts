/*
 * Sends one question in the laboratory and takes two figures from the same run. Counting the
 * frames presses Send, so it has to come first; the longest task is watched from the moment the
 * question is there.
 */
import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { longestTask } from '../threadTime.ts'

/** How soon a question shows, and what the largest research run costs. */
export const measure: Measure = async ({ app, signIn }) => {
  const page = await signIn()
  // Stored before the page loads, since the button awaited below has to show 4 × 5 already.
  await page.evaluate(() => localStorage.setItem('ombrix:research-setup', '{"depth":4,"breadth":5}'))
  await page.goto(`${app}/laboratory/agentic-research`)
  await page.getByRole('button', { name: /4 × 5 · Alder/ }).waitFor()
  await page.locator('.composer-text').fill('Tea in Gilan')

  const frames = await framesUntilQuestionShows(page)
  const longest = await longestTask(page, () => untilReportEnds(page))
  return [
    { what: 'until a laboratory question shows', measured: frames, budget: 1, unit: 'frames' },
    { what: 'longest task in a research run of 4 × 5', measured: longest, budget: 50, unit: 'ms' },
  ]
}

function framesUntilQuestionShows(page: Page) {
  // Clicking inside the page leaves no round trip between the click and the first frame counted.
  return page.getByRole('button', { name: 'Send', exact: true }).evaluate(async (send: HTMLElement) => {
    send.click()
    let frames = 0
    // The count starts at one, so the budget is met only if the question is there by the first
    // frame.
    do {
      await new Promise(requestAnimationFrame)
      frames++
    } while (!document.querySelector('[data-message-id]'))
    return frames
  })
}

/** Polled rarely and without a locator, whose search would count as the page's own work. */
function untilReportEnds(page: Page) {
  const hasEnded = () => document.body.textContent.includes('Web search: on')
  return page.waitForFunction(hasEnded, null, { polling: 1000, timeout: 90_000 })
}
