import type { Page, Route } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { keyToFrame, longestTask, watchThread } from '../threadTime.ts'

interface Frames {
  hasLabels: boolean
  last: number
  count: number
}
declare const mapFrames: Frames

const QUIET_MS = 500

export const measure: Measure = async ({ app, signIn, createPerson, fillBrains }) => {
  const person = await createPerson()
  const { bakery, interviews } = await fillBrains(person.uid)
  const page = await signIn(person)
  await page.addInitScript(countFrames)

  const small = await timeToMap(page, `${app}/brains/${bakery}`)
  const large = await timeToMap(page, `${app}/brains/${interviews}`)
  const panning = await longestTask(page, () => pan(page))

  await page.waitForFunction((quiet) => performance.now() - mapFrames.last > quiet, QUIET_MS, {
    timeout: 60_000,
  })
  const settledAt = await page.evaluate(() => mapFrames.count)
  await page.waitForTimeout(2000)
  const resting = (await page.evaluate(() => mapFrames.count)) - settledAt

  await page.getByRole('combobox').focus()
  const key = await keyToFrame(page, 1)
  return [
    { what: 'Brain map of 60 entries, from its data', measured: small, budget: 500, unit: 'ms' },
    { what: 'Brain map of 450 entries, from its data', measured: large, budget: 1000, unit: 'ms' },
    { what: 'longest task while it is panned', measured: panning, budget: 33, unit: 'ms' },
    { what: 'frames drawn in 2 s once it has settled', measured: resting, budget: 0.5, unit: '' },
    { what: 'from a search key to the screen, 450 entries', measured: key, budget: 50, unit: 'ms' },
  ]
}

/** Every frame of the map clears its canvas; the first with a label on it shows the entries. */
function countFrames() {
  const frames: Frames = { hasLabels: false, last: 0, count: 0 }
  Object.assign(window, { mapFrames: frames })
  const { prototype } = CanvasRenderingContext2D
  const { clearRect, fillText } = prototype
  prototype.clearRect = function (...area) {
    frames.count++
    frames.last = performance.now()
    clearRect.apply(this, area)
  }
  prototype.fillText = function (text, x, y) {
    frames.hasLabels = true
    fillText.call(this, text, x, y)
  }
}

/** The entries are held back until the rest of the page is there. */
async function timeToMap(page: Page, url: string) {
  const graphRequest = new Promise<Route>((resolve) => void page.route('**/graph', resolve, { times: 1 }))
  await page.goto(url)
  await page.getByRole('combobox').waitFor()
  const workedMs = await watchThread(page)
  const before = await workedMs()
  await (await graphRequest).continue()
  await page.waitForFunction(() => mapFrames.hasLabels)
  return (await workedMs()) - before
}

async function pan(page: Page) {
  const { x, y, width } = (await page.locator('canvas').last().boundingBox())!
  await page.mouse.move(x + width / 2, y + 20)
  await page.mouse.down()
  await page.mouse.move(x + width / 2 + 150, y + 170, { steps: 60 })
  await page.mouse.up()
}
