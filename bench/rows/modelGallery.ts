/*
 * Times opening the model gallery, searching in it and dragging a favourite, with replies enlarged
 * on their way to the page. The replies have to be in place before the chat is loaded. The steps
 * then build on each other: the last timed opening leaves the gallery open for the search, and the
 * search leaves its field empty for the favourites.
 */
import type { Page } from '@playwright/test'
import type { ModelEntry } from '../../api/records.ts'
import type { Measure } from '../measure.ts'
import { keyToFrame, longestTask, middleOf, watchThread } from '../threadTime.ts'

const MODELS = 300
const FAVORITES = 40
const CARD = '.model-card'

/** The gallery with a catalogue of 300 models. */
export const measure: Measure = async ({ app, signIn, createPerson }) => {
  const page = await signIn(await createPerson())
  await enlargeCatalogue(page)
  await page.goto(`${app}/chat`)
  const opening = await measureOpening(page)

  const key = await measureSearch(page)

  // The name includes the number, so the click waits until the 40 favourites have arrived.
  await page.getByRole('button', { name: `Favourites ${FAVORITES}` }).click()
  const drag = await longestTask(page, () => dragDownwards(page))
  return [
    { what: 'opening the gallery, 300 models', measured: opening, budget: 150, unit: 'ms' },
    { what: 'from a search key to its frame', measured: key, budget: 16.7, unit: 'ms' },
    { what: 'longest task while dragging a favourite', measured: drag, budget: 33, unit: 'ms' },
  ]
}

/** The service's samples, repeated under new names; the stored copy of the real list is removed. */
async function enlargeCatalogue(page: Page) {
  // Shared by both replies, so that the favourites model-0 to model-39 exist in the catalogue.
  const nameOf = (index: number) => `model-${index}`
  await page.route('**/catalogue', async (route) => {
    const response = await route.fetch()
    const samples: ModelEntry[] = await response.json()
    // Samples are reused in a circle: with 7 of them, index 10 takes sample 3. The names begin
    // with one to three letters: "A model 0", "AA model 1", "AAA model 2", then "A model 3".
    const json = Array.from({ length: MODELS }, (_, index) => ({
      ...samples[index % samples.length],
      id: nameOf(index),
      name: nameOf(index),
      displayName: `${'A'.repeat(1 + (index % 3))} model ${index}`,
    }))
    await route.fulfill({ response, json })
  })
  // Reading gives the made-up list with status 200, whatever the service replied; other methods
  // get the service's own reply.
  await page.route('**/favorite-models', async (route) => {
    const response = await route.fetch()
    const models = Array.from({ length: FAVORITES }, (_, index) => ({ modelName: nameOf(index), index }))
    await route.fulfill(
      route.request().method() === 'GET' ? { response, status: 200, json: { models } } : { response },
    )
  })
  const client = await page.context().newCDPSession(page)
  // Read before leaving, since about:blank has no origin to clear.
  const { origin } = new URL(page.url())
  await page.goto('about:blank')
  // A service worker could answer requests before the routes above see them.
  await client.send('Storage.clearDataForOrigin', { origin, storageTypes: 'indexeddb,service_workers' })
}

/** The first opening loads the code; the middle of the following ones counts. */
async function measureOpening(page: Page) {
  const workedMs = await watchThread(page)
  const trigger = page.getByRole('button', { name: /^Choose a model/ })
  await trigger.click()
  await page.getByText('A model 0').waitFor()
  const times: number[] = []
  for (let turn = 0; turn < 5; turn++) {
    await page.keyboard.press('Escape')
    // Otherwise a card of the closing gallery could pass for the new one.
    await page.locator(CARD).first().waitFor({ state: 'detached' })
    const before = await workedMs()
    await trigger.click()
    await page.locator(CARD).first().waitFor()
    // A frame's callback runs before it is painted; the timeout inside lets layout and painting
    // count too.
    await page.evaluate(() => new Promise((painted) => requestAnimationFrame(() => setTimeout(painted))))
    times.push((await workedMs()) - before)
  }
  return middleOf(times)
}

/** Every model matches the first letters, so each key draws a full list. The middle of five rounds counts. */
async function measureSearch(page: Page) {
  const search = page.getByRole('searchbox')
  const times: number[] = []
  for (let turn = 0; turn < 5; turn++) {
    await search.focus()
    times.push(await keyToFrame(page, 3))
    await search.fill('')
  }
  return middleOf(times)
}

/** Across the cards and into the edge zone, where the list scrolls. */
async function dragDownwards(page: Page) {
  const { x, y } = (await page.locator(CARD).first().boundingBox())!
  await page.mouse.move(x + 60, y + 60)
  await page.mouse.down()
  // Thirty moves of 14 pixels to the right and 4 down, as a hand would pass over the cards.
  await page.mouse.move(x + 480, y + 180, { steps: 30 })
  await page.mouse.move(x + 60, y + 470, { steps: 30 })
  // The button is still held here, so the scrolling at the edge falls into the measured time.
  await page.waitForTimeout(1000)
  await page.mouse.up()
}
