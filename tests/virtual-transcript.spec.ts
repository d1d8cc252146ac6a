import { expect, type Page, test } from './test'

const card = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

/** The row at the top of the view and how far it is scrolled out of it, as drawn. */
const reading = (page: Page) =>
  card(page, 'Transcript').evaluate((root) => {
    const { top } = root.getBoundingClientRect()
    const rows = [...root.querySelectorAll<HTMLElement>('[data-row-key]')]
    const row = rows.find((candidate) => candidate.getBoundingClientRect().bottom > top + 1)!
    return { key: row.dataset.rowKey, top: Math.round(row.getBoundingClientRect().top - top) }
  })

/** The recorder scores frames only while neither the reader nor the hold loop moves the view. */
async function restingPlace(page: Page) {
  const scored = async () => Number((await card(page, 'Drift recorder').innerText()).match(/(\d+) \//)![1])
  const before = await scored()
  await expect.poll(scored, { timeout: 20_000 }).toBeGreaterThan(before + 30)
  return reading(page)
}

test('mode self follows a stream, pages back, and returns to the same place without drift', async ({
  page,
}) => {
  test.slow()
  await page.goto('/en/playground/virtual-transcript')
  const transcript = card(page, 'Transcript')
  const corpus = card(page, 'Corpus')
  await expect(corpus).toContainText('land-at-end')
  await restingPlace(page)
  await expect(corpus).toContainText(/30 \/ \d+ loaded · more above/)

  await press(page, 'Start')
  await expect(transcript.getByText('below the fold')).toBeInViewport({ timeout: 20_000 })

  await transcript.hover()
  await expect(async () => {
    await page.mouse.wheel(0, -1500)
    expect(await corpus.innerText()).toMatch(/(61|91) \//)
  }).toPass({ intervals: [100] })
  const place = await restingPlace(page)

  await page.getByRole('combobox', { name: 'Mutation target' }).click()
  await page.getByRole('option', { name: 'Fixture ×N' }).click()
  await press(page, 'Reshape')
  expect(await restingPlace(page)).toEqual(place)

  await press(page, 'Tiny')
  await expect(corpus).toContainText('5 / 5 loaded · history exhausted')
  await press(page, 'Append')
  await press(page, 'Fixture ×N')
  await expect(corpus).toContainText(`anchored to ${place.key}`)
  expect(await restingPlace(page)).toEqual(place)
  await expect(card(page, 'Drift recorder').getByRole('status')).toHaveText('clean')
})

test('lazy blocks take their height without pushing the text that is being read', async ({ page }) => {
  test.slow()
  await page.goto('/en/playground/virtual-transcript')
  await press(page, 'Pathological')
  await expect(card(page, 'Corpus')).toContainText('land-at-end')
  await restingPlace(page)

  // The recorder watches the row's start, so it can't see movement inside a row.
  const pushed = await card(page, 'Transcript').evaluate(async (root) => {
    const top = (element: Element) => element.getBoundingClientRect().top
    let total = 0
    for (let step = 0; step < 10; step++) {
      const block = [...root.querySelectorAll('.answer-block')].find((other) => top(other) > top(root))!
      const expected = top(block) + 300
      root.scrollTop -= 300
      for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame)
      total += Math.abs(top(block) - expected)
    }
    return total
  })
  expect(pushed).toBeLessThan(10)
})
