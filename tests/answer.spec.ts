import { expect, type Page, test } from '@playwright/test'
import { WITH_MOTION } from './motion'

test.use(WITH_MOTION)

const answer = (page: Page) => page.getByTestId('answer')

async function openAnswer(page: Page, fixture: string) {
  await page.goto(`/en/playground/answer?fixture=${fixture}`)
  await page.getByLabel('ms a part').fill('5')
}

test('an answer stays where it is when its stored copy takes over', async ({ page }) => {
  await openAnswer(page, 'everything')
  await page.getByRole('button', { name: 'Play', exact: true }).click()
  // Somebody reads the reasoning while the answer still arrives.
  const reasoning = answer(page)
    .getByRole('button', { name: /^Thought for/ })
    .first()
  await reasoning.click()
  const moves = await page.evaluate(async () => {
    const find = (selector: string) => document.querySelector(`[data-testid="${selector}"]`)!
    const blocks = () => [...find('answer').querySelectorAll('.answer-block, [aria-expanded], img, a')]
    const tops = () => new Map(blocks().map((block) => [block, block.getBoundingClientRect().top]))
    let live = tops()
    while (!find('answer-phase').textContent?.includes('stored')) {
      live = tops()
      await new Promise(requestAnimationFrame)
    }
    await new Promise(requestAnimationFrame)
    const stored = tops()
    return [...live].map(([block, top]) => Math.abs((stored.get(block) ?? Number.POSITIVE_INFINITY) - top))
  })
  expect(moves.length).toBeGreaterThan(10)
  expect(Math.max(...moves)).toBeLessThanOrEqual(1)
  await expect(reasoning).toHaveAttribute('aria-expanded', 'true')
})

test('reasoning stands open while it arrives, folds afterwards, and opens again', async ({ page }) => {
  await openAnswer(page, 'news-search')
  await page.getByRole('button', { name: 'Reasoning', exact: true }).click()
  const row = answer(page).locator('[aria-expanded]').first()
  await expect(row).toHaveAttribute('aria-expanded', 'true')
  await expect(answer(page)).toContainText('Looking for fresh reports')
  await page.getByRole('button', { name: 'Tool running' }).click()
  await expect(row).toHaveAttribute('aria-expanded', 'false')
  await expect(answer(page)).not.toContainText('Looking for fresh reports')
  await row.press('Enter')
  await expect(answer(page)).toContainText('Looking for fresh reports')
})

test('sources lead out safely, and a save leads to its memory', async ({ page }) => {
  await openAnswer(page, 'everything')
  await page.getByRole('button', { name: 'End', exact: true }).click()
  await answer(page)
    .getByRole('button', { name: /Searched the web/ })
    .click()
  const source = answer(page).getByRole('link', { name: /How the figures are collected/ })
  await expect(source).toHaveAttribute('rel', 'noopener noreferrer')
  await expect(source).toHaveAttribute('target', '_blank')
  await answer(page)
    .getByRole('link', { name: /Saved 1 memory/ })
    .click()
  await expect(page).toHaveURL(/fixture=everything#brains\/brain-atlas\/entry-quarter$/)
})
