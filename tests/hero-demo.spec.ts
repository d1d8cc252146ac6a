import { WITH_MOTION } from './motion'
import { expect, type Page, test } from './test'

const dialWindow = (page: Page) => page.getByRole('region', { name: 'Now', exact: true })

const lastAnswerOffset = (page: Page) =>
  dialWindow(page)
    .locator('[data-demo-row^="assistant"]')
    .last()
    .evaluate((row) =>
      Math.round(row.getBoundingClientRect().top - row.closest('.demo-scroll')!.getBoundingClientRect().top),
    )

test('six chats are painted and measured', async ({ page }) => {
  await page.goto('/en/playground/hero-demo')
  await expect(page.locator('.demo-transcript')).toHaveCount(6)
  await expect(page.getByRole('region', { name: /^0 ·/ })).toContainText(/scrolls \d+px/)
  await expect(page.getByRole('region', { name: /^E ·/ })).toContainText(/fits · \d+px spare/)
})

test('a knob changes the window at once and shows in the patch', async ({ page }) => {
  await page.goto('/en/playground/hero-demo-lab')
  await dialWindow(page).getByRole('button', { name: 'Reasoning' }).last().click()
  const reasoning = dialWindow(page).locator('.reasoning-content p')
  await expect(reasoning).toHaveCSS('font-size', '13px')
  await page.getByRole('button', { name: 'Answer weight' }).click()
  await page.getByRole('button', { name: '0.9375' }).click()
  await expect(reasoning).toHaveCSS('font-size', '15px')
  await expect(page.locator('pre')).toContainText('bodyRem: 0.9375,\nsubdueReasoning: false,')
})

test.describe('with motion', () => {
  test.use(WITH_MOTION)

  test.beforeEach(async ({ page }) => {
    await page.goto('/en/playground/hero-demo-lab')
    await page.getByLabel('Show baseline').uncheck()
    await page.getByLabel('Fast').check()
    await page.getByLabel('Still frame').uncheck()
  })

  test('a run follows its text, and rests on the last answer', async ({ page }) => {
    await expect(dialWindow(page).getByText('Olivia joined')).toBeAttached()
    await expect(dialWindow(page).getByText('That’s our plan for the week.').first()).toBeAttached()
    await expect.poll(() => lastAnswerOffset(page), { timeout: 30_000 }).toBe(12)
    await expect(dialWindow(page).getByRole('button', { name: 'Replay' })).toBeVisible()
  })

  test('a reader who has scrolled up is left alone', async ({ page }) => {
    const box = dialWindow(page).locator('.demo-scroll')
    await expect(dialWindow(page).getByRole('button', { name: 'Replay' })).toBeHidden()
    await expect(box.getByText('Second opinion')).toBeAttached({ timeout: 30_000 })
    await expect.poll(() => box.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(100)
    await box.evaluate((element) => element.scrollTo(0, 0))
    await expect(dialWindow(page).getByRole('button', { name: 'Replay' })).toBeVisible({ timeout: 30_000 })
    expect(await box.evaluate(({ scrollTop }) => scrollTop)).toBe(0)
  })
})
