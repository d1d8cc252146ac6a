import { WITH_MOTION } from './motion'
import { expect, test } from './test'

test.use(WITH_MOTION)

test('one feed reads as paced beside bypassed, and the pace changes while it runs', async ({ page }) => {
  const tuned = page.getByRole('region', { name: 'Tuned' })
  const raw = page.getByRole('region', { name: 'No shaping' })
  // The verdict is a matter of time, so the test keeps the clock.
  await page.clock.install()
  await page.goto('/en/playground/stream-feel')
  await page.getByRole('button', { name: 'No shaping' }).click()
  await page.clock.pauseAt(Date.now() + 60_000)

  async function streamForAWhile() {
    await page.getByTestId('stream-toggle').dispatchEvent('click')
    await page.clock.runFor(800)
    await page.getByTestId('stream-toggle').dispatchEvent('click')
    await page.clock.runFor(1500)
  }

  await streamForAWhile()
  await expect(tuned.getByTestId('pacer-verdict')).toHaveText('paced')
  await expect(raw.getByTestId('pacer-verdict')).toHaveText('bypassed')
  await expect(page.locator('.answer-slice')).toHaveCount(0)

  const floor = page.getByTestId('pacing-minCharsPerSecond')
  await floor.fill('5000')
  await floor.fill('-1')
  await floor.blur()
  await expect(floor).toHaveValue('5000')
  await expect(page.getByTestId('profile-warnings')).toContainText('the transport shows through')
  await page.getByTestId('slice-ghost').dispatchEvent('click')
  await streamForAWhile()
  await expect(tuned.getByTestId('pacer-verdict')).toHaveText('bypassed')
  await expect(tuned.locator('.answer-slice').last()).toHaveCSS('animation-name', 'answer-slice')
  await expect(tuned.locator('.chat-markdown')).toHaveText(
    (await raw.locator('.chat-markdown').textContent())!,
  )

  await page.getByTestId('stream-reset').dispatchEvent('click')
  await expect(page.getByTestId('tail-ms')).toHaveText(['—', '—'])
})

test('a trigger shows its anchor streamed and settled, and the hook goes with the page', async ({ page }) => {
  await page.goto('/en/playground/markdown-stream')
  await page.getByRole('button', { name: 'Trigger first mismatch' }).click()
  await expect(page.getByTestId('stream-phase')).toHaveText('paused')
  // The pane starts at the anchor: it has not been typing its way there.
  expect(await page.getByTestId('streamed-surface').textContent()).toContain('Italic with underscores')
  await expect(page.getByTestId('streamed-surface').locator('li em strong')).toHaveText('B')
  await expect(page.getByTestId('reference-surface').getByRole('listitem').last()).toHaveText('***B')

  await page.getByRole('link', { name: 'Streaming feel' }).click()
  await expect(page.getByRole('heading', { name: 'Streaming feel' })).toBeVisible()
  expect(await page.evaluate(() => '__markdownStreamPlayground' in window)).toBe(false)
})
