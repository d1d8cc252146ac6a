import { signedInPerson } from './localService'
import { WITH_MOTION } from './motion'
import { seriousFaults } from './seriousFaults'
import { expect, type Page, test } from './test'

const answer = (page: Page) => page.getByTestId('answer')

async function openAnswer(page: Page, fixture: string) {
  await page.goto(`/en/playground/content-parts?v=baseline&fixture=${fixture}`)
}

test.describe('with motion', () => {
  test.use(WITH_MOTION)

  test('an answer stays where it is when its stored copy takes over', async ({ page }) => {
    await openAnswer(page, 'everything')
    await page.getByRole('button', { name: /^Everything at once ·/ }).click()
    await page.getByLabel('Interval').fill('5')
    await page.getByRole('button', { name: 'Play', exact: true }).click()
    // Somebody reads the reasoning while the answer still arrives.
    const reasoning = answer(page)
      .getByRole('button', { name: /^Thought for/ })
      .first()
    await reasoning.click()
    const moves = await page.evaluate(async () => {
      const find = (selector: string) => document.querySelector(`[data-testid="${selector}"]`)!
      const blocks = () => [...find('answer').querySelectorAll('.answer-block, [aria-expanded], img, a')]
      const top = (element: Element) => element.getBoundingClientRect().top
      const tops = () => new Map(blocks().map((block) => [block, top(block) - top(find('answer'))]))
      let live = tops()
      while (!find('stored-copy')) {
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
})

test('reasoning stands open while it arrives, folds afterwards, and opens again', async ({ page }) => {
  await openAnswer(page, 'news-search')
  await page.getByRole('group', { name: 'Stops' }).getByRole('button', { name: 'Reasoning' }).click()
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

test('a picture that can’t be loaded keeps its place', async ({ page }) => {
  await signedInPerson(page)
  await page.route('**/files/**', (route) => route.abort())
  await page.goto('/en/chat')
  const composer = page.getByRole('textbox')
  await composer.fill('demo:image')
  await expect(async () => {
    await composer.press('Enter')
    await expect(composer).toHaveText('', { timeout: 500 })
  }).toPass()
  const picture = page.getByRole('button', { name: 'evening hills.png' })
  await expect(picture.locator('[class*="gallery-remove"]')).toBeVisible()
  expect((await picture.boundingBox())!.width).toBeGreaterThan(200)
})

test('seven designs follow one cursor, above twenty frozen states and a complete audit', async ({ page }) => {
  const region = (name: string | RegExp) => page.getByRole('region', { name })
  await page.goto('/en/playground/content-parts?fixture=brain-recall')
  const columns = region('Candidates, streaming together').getByRole('region')
  await expect(columns).toContainText(Array(7).fill('Thinking'))
  await expect(region('Every state, frozen').getByRole('heading', { level: 3 })).toHaveCount(20)
  await expect(region('Coverage audit').getByRole('heading')).toContainText('complete')

  // The trace and the ledger stand open only while their block is the live one.
  const summary = { name: '3 Brain reads' }
  await page.getByRole('button', { name: 'Brain', exact: true }).click()
  await expect(region('D · Ledger').getByRole('button').first()).toHaveAttribute('aria-expanded', 'true')
  await region('C · Work bar')
    .getByRole('button', { name: /3 memories/ })
    .click()
  await expect(region('C · Work bar')).toContainText('Matched in this Brain')
  await page.getByRole('button', { name: 'Answer', exact: true }).click()
  await expect(region('D · Ledger').getByRole('button', summary)).toHaveAttribute('aria-expanded', 'false')
  await region('R · Trace').getByRole('button', summary).press('Enter')
  await expect(region('R · Trace').getByRole('button', { name: 'Hide work' })).toBeFocused()

  await page.getByRole('button', { name: /^Brain recall .* R · Trace/ }).click()
  await page.getByRole('button', { name: 'Interrupted mid-tool', exact: true }).click()
  await page.getByRole('button', { name: 'End', exact: true }).click()
  await expect(page.getByTestId('stream-phase')).toHaveText('interrupted')
  await expect(columns.locator('.ui-shimmer, .ui-spinner')).toHaveCount(0)

  // Cards with their pictures take the place of the image strip.
  await page.getByRole('button', { name: 'E · Sources', exact: true }).click()
  await expect(region('Web search — settled').locator('a[rel="noopener noreferrer"]')).toHaveCount(10)
})

test('fifteen thoughts stack up in five looks', async ({ page }) => {
  const region = (name: string) => page.getByRole('region', { name })
  await page.goto('/en/playground/reasoning-stack')
  await expect(region('Baseline').getByRole('button')).toHaveCount(17)
  await expect(region('B · Timeline')).toContainText('Thought for 29s · 10 steps')
  await region('Baseline')
    .getByRole('button', { name: /Searched the web.*5 results/ })
    .click()
  await expect(region('Baseline').getByRole('link')).toHaveCount(5)
  await region('D · Trail').getByRole('button', { name: 'Checking the setting' }).click()
  await expect(region('D · Trail')).toContainText('I know the look')
  expect(await seriousFaults(page)).toEqual([])

  await page.getByLabel('Stream position').fill('100')
  await expect(region('A · Merge').getByText('I know the look')).toBeVisible()
  await expect(region('C · Ticker')).toContainText('Checking the settingstep 4')
  await expect(region('D · Trail')).not.toContainText('I know the look')

  await page.getByLabel('Stream position').fill('131')
  await expect(page.getByTestId('stream-phase')).toHaveText('tool · searching the web')
  await expect(region('A · Merge').getByText('I know the look')).toBeHidden()
})
