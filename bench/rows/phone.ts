/*
 * Times page starts and taps in a phone's browser context and holds them against budgets scaled to
 * the speed of the machine. A desktop session prepares the data and lends its sign-in to the
 * phones. Three new contexts give the starts, and the last of them stays open for the taps and the
 * fixed work. Both parts report through one callback, which collects the times by name until their
 * middle is taken.
 */
import type { BrowserContext, Locator, Page } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { createPhone, openOnPhone, settle, timeFixedWork, timeTap } from '../phone.ts'
import { middleOf } from '../threadTime.ts'

const TURNS = 3
/** What the fixed work took where the budgets were set. They grow and shrink with it. */
const USUAL_FIXED_WORK_MS = 110
const BUDGETS = {
  'first visit, messages can be read': 4500,
  'first visit, one can write': 5500,
  'known chat, messages can be read': 2000,
  'known chat, one can write': 2500,
  'tap on a conversation': 200,
  'tap on "Search"': 200,
  'tap on a search result': 200,
  'tap on another workspace': 200,
  'tap on "Preferences"': 200,
  'tap on "Dark"': 200,
  'tap on "Send"': 200,
}
/**
 * Ties what is noted to the budgets: a name without a budget doesn't compile.
 */
type Name = keyof typeof BUDGETS
type Note = (name: Name, ms: number) => void

/** A cheap phone: the start with a conversation of 40 messages, and how soon a tap shows. */
export const measure: Measure = async ({ browser, app, signIn, createPerson, fillWorkspace, apiOf }) => {
  const person = await createPerson()
  const desk = await signIn(person)
  await apiOf(desk).createWorkspace({ workspaceName: 'Second' })
  const fill = (conversations: number, messages: number) =>
    fillWorkspace({ uid: person.uid, conversations, messages })
  await fill(493, 0)
  const addresses = [await fill(1, 40), await fill(1, 40)].map((id) => `${app}/chat/${id}`)
  // New contexts start from this state, so no sign-in falls into the measured starts.
  const signedIn = await desk.context().storageState()

  const times = new Map<Name, number[]>()
  const note: Note = (name, ms) => times.set(name, [...(times.get(name) ?? []), ms])
  let phone!: BrowserContext
  for (let turn = 0; turn < TURNS; turn++) {
    await phone?.close()
    // A new context has nothing cached, which makes its first page a first visit. The second page
    // shares the context and finds what the first one stored.
    phone = await createPhone(browser, signedIn)
    for (const visit of ['first visit', 'known chat'] as const) {
      const page = await openOnPhone(phone)
      const { read, write } = await timeStart(page, addresses[0]!)
      note(`${visit}, messages can be read`, read)
      note(`${visit}, one can write`, write)
      await settle(page)
      await page.close()
    }
  }
  await timeTaps(await openOnPhone(phone), addresses, note)

  const bare = await timeFixedWork(phone, app)
  // If the fixed work takes 165 ms instead of 110, a budget of 2,000 ms becomes 3,000; at 55 ms it
  // becomes 1,000.
  return [...times].map(([name, measured]) => ({
    what: `phone: ${name}`,
    measured: middleOf(measured),
    bare,
    budget: Math.round((BUDGETS[name] * bare) / USUAL_FIXED_WORK_MS),
    unit: 'ms',
  }))
}

/**
 * Milliseconds on the page's own clock, which starts with the navigation; a field is missing until
 * its moment has come.
 */
interface Seen {
  read?: number
  write?: number
}

/**
 * The page notes the times itself, in a script that runs before its own ones. Round trips to the
 * browser therefore don't lengthen them.
 */
async function timeStart(page: Page, address: string) {
  await page.addInitScript(() => {
    const seen: Seen = {}
    Object.assign(globalThis, { seen })
    // An element that is still fully transparent doesn't count as visible.
    const isVisible = (selector: string) =>
      document.querySelector(selector)?.checkVisibility({ opacityProperty: true, visibilityProperty: true })
    requestAnimationFrame(function look() {
      // The first sighting stays, even if the element is replaced while the other one is awaited.
      if (isVisible('[data-message-id]')) seen.read ??= performance.now()
      if (isVisible('.composer-text[contenteditable="true"]')) seen.write ??= performance.now()
      if (!seen.read || !seen.write) requestAnimationFrame(look)
    })
  })
  await page.goto(address, { waitUntil: 'commit' })
  // Anything falsy keeps the wait going, so the object comes back only once both times are in it.
  const seen = await page.waitForFunction(() => {
    const { seen } = globalThis as unknown as { seen?: Seen }
    return seen?.read && seen.write && (seen as Required<Seen>)
  })
  return (await seen.jsonValue()) as Required<Seen>
}

async function timeTaps(page: Page, addresses: string[], note: Note) {
  const tap = async (name: Name, wanted: Locator) => note(name, await timeTap(page, wanted))
  const sidebar = page.getByRole('complementary')
  const workspace = sidebar
    .getByRole('region', { name: 'Workspace', exact: true })
    .getByRole('button')
    .first()
  const button = (name: string | RegExp) => page.getByRole('button', { name })
  const open = async (address: string) => {
    await page.goto(address)
    await page.locator('[data-message-id]').last().waitFor()
    await settle(page)
  }
  // The button works both ways, so the sidebar has to be closed when this is called.
  const openSidebar = async () => {
    await page.getByRole('main').getByRole('button', { name: 'Show or hide the sidebar' }).tap()
    await settle(page)
  }

  await open(addresses[0]!)
  for (let turn = 1; turn <= TURNS; turn++) {
    // Turn 1 opens the second address and taps the first, turn 2 the other way round. The opening
    // before the loop makes the first one known by then.
    await open(addresses[turn % 2]!)
    // The link is matched by the end of its address, so a host or language in front doesn't
    // matter.
    const other = new URL(addresses[(turn + 1) % 2]!).pathname
    await openSidebar()
    await tap('tap on a conversation', sidebar.locator(`a[href$="${other}"]`))
    await openSidebar()
    await tap('tap on "Search"', sidebar.getByRole('button', { name: 'Search' }))
    await page.keyboard.type('Message 7')
    await page.getByRole('option').first().waitFor()
    await tap('tap on a search result', page.getByRole('option').first())
    await page.locator('.composer-text').tap()
    await page.keyboard.type('A question')
    await tap('tap on "Send"', button('Send'))
    // The notice that it has answered would lie over what is tapped next.
    await button('Send').waitFor()
    await openSidebar()
    // The way to the second workspace isn't timed; it only makes the way back a real change.
    await workspace.tap()
    await button(/^Second/).tap()
    await settle(page)
    await workspace.tap()
    await tap('tap on another workspace', button(/^Bench/).last())
    await sidebar.getByRole('button', { name: 'Settings' }).last().tap()
    await tap('tap on "Preferences"', button('Preferences'))
    await tap('tap on "Dark"', page.getByRole('radio', { name: 'Dark' }))
    // Without this, "Dark" would already be chosen in the next turn and the tap would change
    // nothing.
    await page.getByRole('radio', { name: 'Light' }).tap()
  }
}
