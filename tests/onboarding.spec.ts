import { fillWorkspace, samplePerson, signedInPerson, signInQuietly } from './localService'
import { WITH_MOTION } from './motion'
import { seriousFaults } from './seriousFaults'
import { expect, type Page, test } from './test'
import { textsOf } from './texts'

test.use({ storageState: { cookies: [], origins: [] } })
test.beforeEach(({ page }) => page.clock.install())

const en = textsOf('en')
const DESKTOP = { width: 1440, height: 900 }
const PHONE = { width: 390, height: 800 }
const WELCOME_STEPS = ['welcome-1', 'welcome-2', 'welcome-workspace', 'welcome-invite', 'welcome-3']

const anyMark = (page: Page) => page.locator('[data-coach-popover]')
const mark = (page: Page, name: string, text = en) =>
  page.getByRole('dialog', { name: text(`coach-${name}-title`) })
const press = (page: Page, name: string) => anyMark(page).getByRole('button', { name, exact: true }).click()
const sidebar = (page: Page) => page.locator('aside.main-sidebar')
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key)
const recordOf = async (page: Page, uid: string) =>
  JSON.parse((await stored(page, 'ombrix:onboarding')) ?? '{}').users?.[uid]

/** Advances the clock in steps until the mark opens. */
async function waitForMark(page: Page, name: string, { text = en, stepMs = 2000 } = {}) {
  await expect(async () => {
    if (!(await anyMark(page).count())) await page.clock.fastForward(stepMs)
    await expect(mark(page, name, text)).toBeVisible({ timeout: 300 })
  }).toPass({ intervals: [0], timeout: 20_000 })
}

async function expectNoMarkWithin(page: Page, ms: number) {
  // A mark's delay, the gap and the warm-up are timers that follow one another.
  for (let part = 0; part < 4; part++) await page.clock.fastForward(ms / 4)
  await expect(anyMark(page)).toHaveCount(0)
}

/** Stores these lessons as done, before the page is opened. */
function finishLessons(page: Page, uid: string, names: string[]) {
  const lessons = Object.fromEntries(names.map((name) => [`journey.${name}`, { status: 'done', v: 1 }]))
  return page.addInitScript(
    (ledger) =>
      localStorage.getItem('ombrix:onboarding') ?? localStorage.setItem('ombrix:onboarding', ledger),
    JSON.stringify({ users: { [uid]: { lessons } } }),
  )
}

for (const { locale, viewport } of [
  { locale: 'fa', viewport: DESKTOP },
  { locale: 'en', viewport: PHONE },
]) {
  test.describe(`in ${locale}, ${viewport.width} px wide`, () => {
    test.use({ viewport, ...WITH_MOTION })

    test('the welcome tour opens and closes the sidebar and leaves its stored state alone', async ({
      page,
    }) => {
      const text = textsOf(locale)
      const { uid } = await signedInPerson(page)
      await page.goto(`/${locale}/chat`)
      await expect(sidebar(page)).toHaveClass(viewport === PHONE ? /\bclose\b/ : /\bopen\b/)
      if (viewport !== PHONE)
        await sidebar(page)
          .getByRole('button', { name: text('toggle-sidebar') })
          .click()

      await waitForMark(page, 'welcome-1', { text })
      await page.mouse.click(5, viewport.height / 3)
      for (const [index, name] of WELCOME_STEPS.entries()) {
        await expect(mark(page, name, text)).toBeInViewport({ ratio: 1 })
        await expect(sidebar(page)).toHaveClass(index === 2 || index === 3 ? /\bopen\b/ : /\bclose\b/)
        if (index === 2)
          await expect(anyMark(page)).toHaveAttribute('data-side', viewport === PHONE ? 'bottom' : 'left')
        if (index === 4) await expect(page.locator('.sidebar-body')).not.toBeInViewport()
        await press(page, text(index < 4 ? 'next' : 'got-it'))
      }
      await expect(anyMark(page)).toHaveCount(0)
      expect((await recordOf(page, uid)).lessons['journey.welcome'].status).toBe('done')
      expect(await stored(page, 'sidebar-open')).toBe(viewport === PHONE ? 'OPEN' : 'CLOSE')
    })
  })
}

test('Tab leads into the welcome tour, Enter through it, and the focus returns to the editor', async ({
  page,
}) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await waitForMark(page, 'welcome-1')
  await expect(page.getByRole('textbox')).toBeFocused()
  await page.keyboard.press('Tab')
  for (const name of WELCOME_STEPS) {
    await expect(mark(page, name).getByRole('button', { name: /Next|Got it/ })).toBeFocused()
    await page.keyboard.press('Enter')
  }
  await expect(page.getByRole('textbox')).toBeFocused()
})

test('the welcome tour makes way for a new folder, for suggestions and for what is typed', async ({
  page,
}) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await page.getByRole('button', { name: 'Folders', exact: true }).click()
  await page.getByRole('button', { name: 'New folder' }).click()
  await expect(page.getByRole('textbox', { name: 'Name' })).toBeFocused()
  await expectNoMarkWithin(page, 20_000)
  await page.getByRole('button', { name: 'Cancel' }).click()
  const workspaces = page.getByRole('region', { name: 'Workspace' }).getByRole('button').first()
  await workspaces.click()
  await expectNoMarkWithin(page, 4000)
  await workspaces.click()
  await waitForMark(page, 'welcome-1')
  await page.getByRole('textbox').press('@')
  await expect(page.getByRole('listbox')).toBeVisible()
  await expect(anyMark(page)).toHaveCount(0)
  await page.getByRole('textbox').press('Backspace')
  await page.clock.fastForward(500)
  await expect(mark(page, 'welcome-1')).toBeVisible()
  await press(page, 'Next')
  await page.keyboard.type('Hello')
  await expect(page.getByRole('textbox')).toHaveText('Hello')
})

test('the welcome tour goes on after its highlighted buttons were tried', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await waitForMark(page, 'welcome-1')
  await press(page, 'Next')
  await press(page, 'Next')
  const dialog = (name: string) => page.getByRole('dialog', { name, exact: true })
  await expect(mark(page, 'welcome-workspace')).toBeVisible()
  await page.getByRole('region', { name: 'Workspace' }).getByRole('button').first().click()
  await page.getByRole('button', { name: 'New workspace' }).click()
  await expect(dialog('New workspace')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(mark(page, 'welcome-workspace')).toBeVisible()
  await press(page, 'Next')
  await page.getByRole('button', { name: 'Add members' }).click()
  await expect(dialog('Add members')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(mark(page, 'welcome-invite')).toBeVisible()
  await press(page, 'Next')
  await expect(mark(page, 'welcome-3')).toBeVisible()
})

test('a tour closed at step 3 resumes there two sessions later, survives a resize, and starts again after a reset', async ({
  page,
}) => {
  const { uid } = await signedInPerson(page)
  await page.goto('/en/chat')
  await waitForMark(page, 'welcome-1')
  expect(await seriousFaults(page)).toEqual([])
  await press(page, 'Next')
  await expect(mark(page, 'welcome-2')).toBeVisible()
  await press(page, 'Next')
  await expect(mark(page, 'welcome-workspace')).toBeVisible()
  await press(page, 'Dismiss')

  await page.reload()
  await expect.poll(async () => (await recordOf(page, uid)).sessions).toBe(2)
  await expectNoMarkWithin(page, 20_000)
  await page.reload()
  await waitForMark(page, 'welcome-workspace')

  await page.setViewportSize(PHONE)
  await expect(sidebar(page)).toHaveClass(/is-drawer-open/)
  await expect(mark(page, 'welcome-workspace')).toHaveAttribute('data-side', 'bottom')
  await page.keyboard.press('Escape')
  await expect(sidebar(page)).toHaveClass(/\bclose\b/)
  expect((await recordOf(page, uid)).lessons['journey.welcome']).toMatchObject({ status: 'skip', step: 2 })

  await page.setViewportSize(DESKTOP)
  await page.goto('/en/chat#settings/preferences')
  await page.getByRole('button', { name: 'Reset', exact: true }).click()
  await expect(page.getByRole('button', { name: 'Done' })).toBeDisabled()
  await expectNoMarkWithin(page, 20_000)
  await page.evaluate(() => location.assign('#'))
  await waitForMark(page, 'welcome-1')
})

test('lessons wait for the answer, come one at a time, and close in every window', async ({
  page,
  context,
}) => {
  const { uid } = await signedInPerson(page)
  await finishLessons(page, uid, ['welcome'])
  const { conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
  await page.goto(`/en/chat/${conversationId}`)
  await page.getByRole('textbox').fill('demo:hang')
  await page.keyboard.press('Enter')
  const stop = page.getByRole('button', { name: en('stop-generating') })
  await expect.poll(async () => (await recordOf(page, uid)).sessions).toBe(1)
  await expect(stop).toBeVisible()
  await expectNoMarkWithin(page, 16_000)
  await stop.click()
  await page.getByRole('textbox').fill('Forty characters and more, typed by hand in the composer')
  await waitForMark(page, 'first-answer')
  await expect(page.getByRole('textbox')).toBeFocused()
  await press(page, 'Got it')

  await waitForMark(page, 'mention', { stepMs: 20_000 })
  const other = await context.newPage()
  await other.goto('/playground/onboarding')
  await other
    .getByRole('listitem')
    .filter({ has: other.getByLabel('Requirements for journey.mention') })
    .getByRole('button', { name: 'Mark done' })
    .click()
  await expect(anyMark(page)).toHaveCount(0)
})

test('the card that the laboratory tour points at opens when it is pressed', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  await fillWorkspace({ uid, conversations: 5, messages: 2 })
  await finishLessons(page, uid, ['welcome', 'first-answer', 'folders', 'invite', 'tools-sheet'])
  await page.goto('/en/chat')
  await waitForMark(page, 'laboratory-1')
  await press(page, 'Next')
  await expect(mark(page, 'laboratory-2')).toBeInViewport({ ratio: 1 })
  await page.getByRole('button', { name: /Council/ }).click({ delay: 90 })
  await expect(anyMark(page)).toHaveCount(0)
  await expect(page).toHaveURL(/#laboratory\/council/)
})

for (const device of [
  { viewport: { width: 1200, height: 900 } },
  { viewport: PHONE, hasTouch: true, isMobile: true },
]) {
  test.describe(`${device.viewport.width} px wide`, () => {
    test.use(device)
    test('the laboratory tour points into its dialog', async ({ page }) => {
      const { uid } = await signedInPerson(page)
      await fillWorkspace({ uid, conversations: 5, messages: 2 })
      await finishLessons(page, uid, ['welcome', 'first-answer', 'folders', 'invite', 'tools-sheet'])
      await page.goto('/en/chat')
      if (device.isMobile)
        await page.getByRole('main').getByRole('button', { name: 'Show or hide the sidebar' }).tap()
      await waitForMark(page, 'laboratory-1')
      const laboratory = page.getByRole('dialog', { name: 'Laboratory', exact: true })

      await press(page, 'Next')
      await expect(mark(page, 'laboratory-2')).toBeInViewport({ ratio: 1 })
      await press(page, 'Back')
      await expect(mark(page, 'laboratory-1')).toBeVisible()
      await expect(laboratory).toHaveCount(0)
      await press(page, 'Next')
      await mark(page, 'laboratory-2').getByRole('heading').click()
      await expect(laboratory).toBeVisible()
      await page.keyboard.press('Tab')
      await page.keyboard.press('Tab')
      await expect(page.getByRole('button', { name: 'Finish' })).toBeFocused()
      await page.keyboard.press('Enter')
      await expect(laboratory).toHaveCount(0)
      expect((await recordOf(page, uid)).lessons['journey.laboratory'].status).toBe('done')
    })
  })
}

test('Back leaves the page and not the lesson; a press outside snoozes it', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  await fillWorkspace({ uid, conversations: 3, messages: 2 })
  await finishLessons(page, uid, ['welcome', 'first-answer'])
  await page.goto('/en/chat')
  await sidebar(page).locator('a[href*="/chat/"]').first().click()
  await expect(page).toHaveURL(/\/chat\/.+/)
  await waitForMark(page, 'folders')
  await page.goBack()
  await expect(page).toHaveURL(/\/chat$/)
  await page.getByRole('textbox').focus()
  await expect(mark(page, 'folders')).toBeVisible()

  await page.getByRole('textbox').click({ position: { x: 500, y: 10 } })
  await expect(anyMark(page)).toHaveCount(0)
  const { status, snoozes } = (await recordOf(page, uid)).lessons['journey.folders']
  expect({ status, snoozes }).toEqual({ status: undefined, snoozes: 1 })
})

test('on a phone a lesson waits until no drawer covers its anchor', async ({ page }) => {
  await page.setViewportSize(PHONE)
  const { uid } = await signedInPerson(page)
  await finishLessons(page, uid, ['welcome'])
  const { conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 8 })
  await page.goto(`/en/chat/${conversationId}`)
  await page.locator('main [data-sidebar-toggle]').click()
  await expect(sidebar(page)).toHaveClass(/is-drawer-open/)
  await expect.poll(async () => (await recordOf(page, uid)).sessions).toBe(1)
  await expectNoMarkWithin(page, 20_000)

  await sidebar(page)
    .getByRole('button', { name: en('toggle-sidebar') })
    .click()
  await waitForMark(page, 'first-answer')
  // By keyboard, since a press outside would snooze it.
  await page.getByRole('button', { name: 'Messages' }).press('Enter')
  await expect(anyMark(page)).toHaveCount(0)
})

test('among summarised messages a tip leads to the article', async ({ page }) => {
  await page.addInitScript(() => localStorage.setItem('ombrix:onboarding-pacing', '{"sessionCap":0}'))
  await signInQuietly(page, samplePerson('mina'))
  await page.goto('/en/chat')
  await sidebar(page)
    .getByRole('link', { name: /پشت‌بام/ })
    .first()
    .click()
  await page.getByRole('main').hover()
  await expect(async () => {
    await page.mouse.wheel(0, -3000)
    await expect(mark(page, 'context-compaction')).toBeVisible({ timeout: 2000 })
  }).toPass({ timeout: 20_000 })
  await press(page, 'Learn more')
  await expect(page).toHaveURL(/#settings\/knowledge\/context-compaction$/)
  expect(await stored(page, 'ombrix:coach-marks')).toContain('"chat.context-compaction":{"v":1')
})
