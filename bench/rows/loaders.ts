import type { Measure } from '../measure.ts'

const WATCHED_MS = 3000

/** What twenty loaders cost on each frame, most of them driven by a script. */
export const measure: Measure = async ({ browser, app }) => {
  const page = await browser.newPage({ viewport: { width: 1440, height: 670 } })
  await page.goto(`${app}/en/playground/dot-matrix`)
  // Only what is in sight runs: five rows of four, from here on.
  await page
    .getByText('Drop Ripple', { exact: true })
    .first()
    .evaluate((title) => {
      title.closest('li')?.scrollIntoView({ block: 'start' })
    })
  await page.waitForTimeout(500)

  const client = await page.context().newCDPSession(page)
  await client.send('Performance.enable', { timeDomain: 'threadTicks' })
  const scriptMs = async () => {
    const { metrics } = await client.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'ScriptDuration')!.value * 1000
  }
  const before = await scriptMs()
  const frames = await page.evaluate(countFrames, WATCHED_MS)
  const measured = ((await scriptMs()) - before) / frames
  await page.close()
  return [{ what: 'script on each frame for 20 moving loaders', measured, budget: 2, unit: 'ms' }]
}

async function countFrames(forMs: number): Promise<number> {
  const end = performance.now() + forMs
  let frames = 0
  while (performance.now() < end) {
    await new Promise(requestAnimationFrame)
    frames++
  }
  return frames
}
