import type { Page, Route } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { keyToFrame, longestTask, watchThread } from '../threadTime.ts'

interface Frames {
  hasLabels: boolean
  /** When the last one was drawn. */
  last: number
  /** Also those that were asked for and drew nothing. */
  requested: number
  /** Where the discs are, as text. */
  discs: Set<string>
}
declare const mapFrames: Frames

const QUIET_MS = 1500

export const measure: Measure = async ({ app, signIn, createPerson, fillBrains, apiOf }) => {
  const person = await createPerson()
  const { bakery, interviews, archive } = await fillBrains(person.uid, 2000)
  const page = await signIn(person)
  await page.addInitScript(countFrames)

  const small = await timeToMap(page, `${app}/brains/${bakery}`)
  const large = await timeToMap(page, `${app}/brains/${interviews}`)
  const panning = await longestTask(page, () => pan(page))

  await rest(page)
  const settledAt = await page.evaluate(() => mapFrames.requested)
  await page.waitForTimeout(2000)
  const resting = (await page.evaluate(() => mapFrames.requested)) - settledAt

  await page.getByRole('combobox').focus()
  const key = await keyToFrame(page, 1)

  const workedMs = await holdEntries(page, `${app}/brains/${archive}`)
  await rest(page)
  const archiveRests = await workedMs()
  const { nodes } = await apiOf(page).getGraph(archive)
  const before = await discs(page)
  await apiOf(page).deleteEntry(nodes.at(-1)!.id)
  await page.getByText('1,999 memories').first().waitFor()
  await rest(page)
  const deletion = (await workedMs()) - archiveRests
  const moved = (await discs(page)).filter((disc) => !before.includes(disc)).length
  return [
    { what: 'Brain map of 60 entries, from its data', measured: small, budget: 500, unit: 'ms' },
    { what: 'Brain map of 450 entries, from its data', measured: large, budget: 1000, unit: 'ms' },
    { what: 'longest task while it is panned', measured: panning, budget: 33, unit: 'ms' },
    { what: 'frames asked for in 2 s once it has settled', measured: resting, budget: 0.5, unit: '' },
    { what: 'from a search key to the screen, 450 entries', measured: key, budget: 50, unit: 'ms' },
    { what: 'Brain map of 2,000 entries, until it rests', measured: archiveRests, budget: 3000, unit: 'ms' },
    { what: 'one of them deleted elsewhere, until it rests', measured: deletion, budget: 3000, unit: 'ms' },
    { what: 'entries that move when one with two links goes', measured: moved, budget: 2, unit: '' },
  ]
}

const discs = (page: Page) => page.evaluate(() => [...mapFrames.discs])

const rest = (page: Page) =>
  page.waitForFunction(
    (quiet) => mapFrames.discs.size > 0 && performance.now() - mapFrames.last > quiet,
    QUIET_MS,
    { timeout: 60_000 },
  )

/** Every frame of the map clears its canvas; the first with a label on it shows the entries. */
function countFrames() {
  const frames: Frames = { hasLabels: false, last: 0, requested: 0, discs: new Set() }
  Object.assign(window, { mapFrames: frames })
  const { requestAnimationFrame } = window
  window.requestAnimationFrame = (callback) => {
    frames.requested++
    return requestAnimationFrame(callback)
  }
  const { prototype } = CanvasRenderingContext2D
  const { arc, clearRect, fillText } = prototype
  prototype.clearRect = function (...area) {
    frames.last = performance.now()
    frames.discs.clear()
    clearRect.apply(this, area)
  }
  prototype.arc = function (x, y, ...rest) {
    frames.discs.add(`${x.toFixed()},${y.toFixed()}`)
    arc.call(this, x, y, ...rest)
  }
  prototype.fillText = function (text, x, y) {
    frames.hasLabels = true
    fillText.call(this, text, x, y)
  }
}

async function timeToMap(page: Page, url: string) {
  const workedMs = await holdEntries(page, url)
  await page.waitForFunction(() => mapFrames.hasLabels)
  return workedMs()
}

/** The entries are held back until the rest of the page is there. Returns the work since then. */
async function holdEntries(page: Page, url: string) {
  const graphRequest = new Promise<Route>((resolve) => void page.route('**/graph', resolve, { times: 1 }))
  await page.goto(url)
  await page.getByRole('combobox').waitFor()
  const workedMs = await watchThread(page)
  const before = await workedMs()
  await (await graphRequest).continue()
  return async () => (await workedMs()) - before
}

async function pan(page: Page) {
  const { x, y, width } = (await page.locator('canvas').last().boundingBox())!
  await page.mouse.move(x + width / 2, y + 20)
  await page.mouse.down()
  await page.mouse.move(x + width / 2 + 150, y + 170, { steps: 60 })
  await page.mouse.up()
}
