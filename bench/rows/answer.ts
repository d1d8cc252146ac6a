import type { Page } from '@playwright/test'
import { makePart } from '../../api/fixtures/partKit.ts'
import { buildContentTimeline } from '../../app/content/timeline/contentTimeline.ts'
import type { Measure } from '../measure.ts'
import { longestTask, middleOf, watchThread } from '../threadTime.ts'

const WATCHED_MS = 4000

/** How much an answer costs while it arrives. */
export const measure: Measure = async ({ app, signIn }) => {
  const page = await signIn()
  await ask(page, app)
  const longest = await longestTask(page, () => page.waitForTimeout(WATCHED_MS))
  await ask(page, app)
  const workedMs = await watchThread(page)
  const before = await workedMs()
  await page.waitForTimeout(WATCHED_MS)
  const busy = ((await workedMs()) - before) / WATCHED_MS
  return [
    { what: 'timeline from 20,000 stream parts', measured: rebuildTimeline(), budget: 8, unit: 'ms' },
    { what: 'longest task while an answer streams', measured: longest, budget: 50, unit: 'ms' },
    { what: 'main thread busy while an answer streams', measured: busy * 100, budget: 30, unit: '%' },
  ]
}

async function ask(page: Page, app: string) {
  await page.goto(`${app}/chat`)
  await page.getByRole('textbox').last().click()
  await page.keyboard.type('demo:long')
  await page.keyboard.press('Enter')
  await page.locator('.answer-block').first().waitFor()
}

function rebuildTimeline(): number {
  const times = Array.from({ length: 25 }, () => {
    const parts = Array.from({ length: 20_000 }, (_, index) =>
      makePart('text-delta', { id: `t${index >> 5}`, text: `word ${index} ` }),
    )
    const start = performance.now()
    buildContentTimeline(parts)
    return performance.now() - start
  })
  return middleOf(times)
}
