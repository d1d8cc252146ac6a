import {
  addColleague,
  apiOf,
  fillBrains,
  holdBack,
  playMishap,
  samplePerson,
  signedInPerson,
  signInQuietly,
} from './localService'
import { serviceUrl, signIn } from './people'
import { accessibilityCheck } from './seriousFaults'
import { button, expect, type Page, test } from './test'

const SUBSCRIPTION = 'اشتراک هفتگی نان'

const chip = (page: Page) => page.getByRole('button', { name: /^(Brain|Brains: .*)$/ })
const inspector = (page: Page) => page.getByRole('complementary', { name: 'Memory' })
const map = (page: Page) => page.getByRole('img', { name: /^Map of the Brain/ })
const titleField = (page: Page) => page.getByLabel('Title', { exact: true })

// Long journeys, each with a force simulation on the way.
test.slow()

async function withBrains(page: Page, more = 0) {
  const person = await signedInPerson(page)
  const ids = await fillBrains({ uid: person.uid, more })
  const api = apiOf(page)
  const entryId = (await api.getGraph(ids.bakery)).nodes.find(({ title }) => title === SUBSCRIPTION)!.id
  return { ...person, ...ids, api, entryId }
}

test('a new Brain is picked, remembers, and the receipt leads to its map', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await button(page, 'Brains').click()
  await button(page, 'Create a Brain').click()
  await expect(page.getByLabel('Name')).toBeFocused()
  await page.keyboard.type('Garden')
  await expect(page.getByRole('dialog', { name: 'Garden' }).locator('.is-placeholder')).toHaveCount(0)
  await page.keyboard.press('Enter')
  await expect(button(page, 'Garden No memories')).toBeVisible()

  await chip(page).click()
  await expect(page.getByRole('listbox')).toBeFocused()
  // So short a list has no search field.
  await page.keyboard.type('my garden')
  await page.keyboard.press('End')
  await page.keyboard.press('Enter')
  await page.getByRole('textbox').fill('demo:remember Tomatoes need sun')
  await page.keyboard.press('Enter')
  await page.locator('a[href*="#brains/"]').click()
  await expect(inspector(page).getByRole('heading', { name: 'Tomatoes need sun' })).toBeVisible()
  await expect(map(page)).toHaveAccessibleName(/Memories: 1\./)
  await expect(page.getByText('In 1 conversation')).toBeVisible()

  await button(page, 'Brain actions').click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page).not.toHaveURL(/#/)
  await expect(chip(page)).toHaveText('Brain')
})

test('search, edit, unlink, expand, reload and Back', async ({ page }) => {
  const { bakery, entryId, api } = await withBrains(page)
  await page.goto(`/en/chat#brains/${bakery}`)
  const search = page.getByRole('combobox', { name: 'Search memories' })
  await expect(search).toBeFocused()
  await search.fill('اشتراك')
  await expect(page.getByRole('option')).toHaveCount(1)
  await search.press('ArrowDown')
  await search.press('Enter')
  await expect(page.getByText(/^Memory opened: .*اشتراک/)).toBeAttached()
  await search.press('Escape')
  await expect(search).toHaveValue('')

  await button(page, 'Edit').click()
  const { violations } = await accessibilityCheck(page).include('[role=dialog]').analyze()
  expect(violations.filter(({ impact }) => impact === 'critical').map(({ id }) => id)).toEqual([])
  await titleField(page).fill('Weekly bread')
  await api.updateEntry(entryId, { content: '<img src=x> [link](javascript:alert(1)) saved meanwhile' })
  await titleField(page).press('Control+Enter')
  await expect(button(page, 'Edit')).toBeFocused()
  await expect(inspector(page)).toContainText('saved meanwhile')
  await expect(inspector(page).locator('img, a[href^=javascript]')).toHaveCount(0)

  const links = inspector(page).getByRole('listitem')
  const count = await links.count()
  await button(page, /^Remove link: /)
    .first()
    .click()
  await expect(links).toHaveCount(count - 1)
  await expect(inspector(page).locator(':focus')).toContainText('Links')

  await button(page, 'Open as a page').press('Enter')
  await expect(page).toHaveURL(`/brains/${bakery}?entry=${entryId}`)
  await expect(page.getByRole('main')).toBeFocused()
  await page.reload()
  await expect(inspector(page).getByRole('heading', { name: 'Weekly bread' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog').getByRole('heading', { name: 'Weekly bread' })).toBeVisible()
  await page.goBack()
  await expect(inspector(page)).toBeHidden()
})

test('an edit survives Back, another entry, a failed read, a resize and a deletion', async ({ page }) => {
  const { bakery, entryId, api, email } = await withBrains(page)
  await page.goto(`/en/chat#brains/${bakery}`)
  await page.getByRole('option', { name: SUBSCRIPTION }).click()
  await button(page, 'Edit').click()
  await titleField(page).fill('Unsaved')

  for (const leave of [
    () => page.keyboard.press('Escape'),
    () => page.evaluate(() => history.back()),
    () => page.getByRole('option').first().click(),
    () => button(page, 'Open as a page').click(),
    () => page.mouse.click(5, 5),
  ]) {
    await leave()
    await button(page, 'Keep editing').click()
    await expect(page.getByRole('alertdialog')).toBeHidden()
    await expect(page).toHaveURL(new RegExp(entryId))
  }

  await playMishap({ email, operation: 'getEntry', refuse: { status: 429, code: 'BUSY' } })
  const refused = page.waitForResponse((response) => response.status() === 429)
  await api.updateEntry(entryId, { content: 'Changed elsewhere' })
  await refused
  await page.setViewportSize({ width: 600, height: 800 })
  await expect(page.getByRole('dialog', { name: 'Memory' }).getByLabel('Title')).toHaveValue('Unsaved')

  await api.updateEntry(entryId, { archived: true })
  await expect(page.getByRole('alert')).toContainText('Archived')
  await api.deleteEntry(entryId)
  await expect(page.getByRole('alert')).toContainText('isn’t in this Brain')
  await button(page, 'Show on map').click()
  await button(page, 'Discard').click()
  await expect(map(page)).toBeVisible()
  for (const width of [900, 600]) {
    await page.setViewportSize({ width, height: 800 })
    await expect(page.getByRole('tab')).toHaveCount(width === 600 ? 2 : 0)
  }
  await expect(map(page)).toBeVisible()

  await button(page, 'Brain actions').click()
  await page.getByRole('menuitem', { name: 'Edit name and description' }).click()
  await page.getByLabel('Description').fill('A long description')
  await api.deleteBrain(bakery)
  await button(page, 'Save changes').click()
  await expect(page.getByText('no longer exists')).toBeVisible()
  await expect(page.getByLabel('Description')).toHaveValue('A long description')
})

test('changes from elsewhere show live, and what is gone or foreign is not found', async ({ page }) => {
  const { bakery, interviews, workspaceId, entryId, api } = await withBrains(page)
  await page.goto(`/en/brains/${interviews}?entry=${entryId}`)
  await expect(inspector(page)).toContainText('isn’t in this Brain')
  // A window so tall that the first batch of rows leaves nothing to scroll.
  await page.setViewportSize({ width: 1280, height: 2600 })
  await expect(page.getByRole('option').nth(60)).toBeAttached()
  await page.setViewportSize({ width: 1280, height: 720 })

  await page.goto(`/en/brains/${bakery}?entry=${entryId}`)
  await expect(button(page, 'Edit')).toBeVisible()
  await api.updateEntry(entryId, { content: 'New from another window' })
  await expect(inspector(page)).toContainText('New from another window')

  const ask = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'rye' }
  const question = { ...ask, brainId: bakery, content: 'demo:remember Rye' }
  const { conversation } = await api.createMessageAskingAI(question)
  await page.getByRole('option', { name: 'Rye' }).click()
  const source = inspector(page).getByRole('link', { name: 'Open the conversation' })
  await expect(source).toBeVisible()
  await api.deleteConversation(conversation.id)
  await expect(source).toBeHidden()

  await button(page, 'Edit').click()
  await titleField(page).fill('Unsaved')
  await api.deleteBrain(bakery)
  await expect(page.getByRole('alert')).toContainText('isn’t in this Brain')
  await page.reload()
  await expect(titleField(page)).toHaveValue('Unsaved')
  await button(page, 'Cancel').click()
  await button(page, 'Discard').click()
  await expect(page.getByText('This Brain doesn’t exist')).toBeVisible()

  await signedInPerson(page, 'Stranger')
  await page.goto(`/en/chat#brains/${interviews}`)
  await expect(page.getByText('This Brain doesn’t exist')).toBeVisible()
})

test('an open search and the number of conversations follow what happens elsewhere', async ({ page }) => {
  const { bakery, workspaceId, entryId, api } = await withBrains(page)
  await page.goto(`/en/brains/${bakery}`)
  const search = page.getByRole('combobox', { name: 'Search memories' })
  await search.fill('quince')
  await expect(page.getByText('No memory matches')).toBeVisible()
  await api.updateEntry(entryId, { content: 'Jam of quince' })
  await expect(page.getByRole('option', { name: SUBSCRIPTION })).toBeVisible()

  const ask = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'quince' }
  const { conversation } = await api.createMessageAskingAI({ ...ask, brainId: bakery, content: 'Hello' })
  await expect(page.getByText('In 1 conversation')).toBeVisible()
  await api.unlinkBrainFromConversation(conversation.id)
  await expect(page.getByText('In 1 conversation')).toBeHidden()
})

test('rights come from the Brain’s workspace: a plain member only reads', async ({ page }) => {
  await signInQuietly(page, samplePerson('mina'))
  const api = apiOf(page)
  const team = (await api.getAllWorkspaces()).find(({ name }) => name === 'Sepidar Team')!
  const [handbook] = (await api.list(team.id, { page: 1, limit: 1 })).brains
  await page.goto(`/en/chat#brains/${handbook!.id}`)
  await page.getByRole('option', { name: 'Release checklist' }).click()
  await expect(page.getByText(/Created by امید/)).toBeVisible()
  await expect(inspector(page).getByRole('listitem').last()).toBeVisible()
  await expect(
    page.getByRole('button', { name: /^(Edit|Delete|Remove link: .*|Brain actions)$/ }),
  ).toHaveCount(0)
})

test('the picker searches every page, drops a deleted choice and reports a refused link', async ({
  page,
}) => {
  const { workspaceId, api, email } = await withBrains(page, 110)
  async function pick(name: string) {
    await chip(page).click()
    await page.getByRole('combobox', { name: 'Search Brains' }).fill(name)
    await page.getByRole('option', { name }).click()
  }
  await page.goto('/en/chat')
  await pick('Client 110')
  await expect(chip(page)).toHaveText('Client 110')
  await api.deleteBrain((await api.list(workspaceId, { page: 2, limit: 100 })).brains.at(-1)!.id)
  await expect(chip(page)).toHaveText('Brain')

  await page.getByRole('textbox').fill('Hello')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/chat\/[\da-f-]{36}$/)
  await playMishap({ email, operation: 'linkBrainToConversation', refuse: { status: 409, code: 'NO' } })
  await pick('Travel ideas')
  await expect(page.getByText('The Brain couldn’t be changed')).toBeVisible()
  await pick('Travel ideas')
  await expect(chip(page)).toHaveText('Travel ideas')
})

test('the map says when its code is missing, and comes when it can', async ({ page }) => {
  const { bakery } = await withBrains(page)
  let isMissing = true
  await page.route('**/assets/*.js', async (route) => {
    const response = await route.fetch()
    const isLibrary = (await response.text()).includes('force-graph-container')
    await (isLibrary && isMissing ? route.abort() : route.fulfill({ response }))
  })
  await page.goto(`/en/brains/${bakery}`)
  await expect(page.getByText('The map couldn’t be loaded')).toBeVisible()
  isMissing = false
  await expect(map(page).locator('canvas')).toBeVisible({ timeout: 30_000 })
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('a link opens both drawers, and the entry can be found on the map', async ({ page }) => {
    const { bakery, entryId } = await withBrains(page)
    await page.goto(`/en/chat#brains/${bakery}/${entryId}`)
    await button(page, 'Show on map').tap()
    await expect(page).not.toHaveURL(new RegExp(entryId))
    // After the flight the entry lies in the middle of the map.
    await expect(async () => {
      if (page.url().includes(`${bakery}/`)) await page.goBack()
      await map(page).tap()
      await expect(page).toHaveURL(new RegExp(entryId), { timeout: 2000 })
    }).toPass()
    await expect(page.getByRole('heading', { name: SUBSCRIPTION })).toBeVisible()
    await page.goBack()
    await page.getByRole('tab', { name: 'Index' }).tap()
    await page.getByRole('option').first().tap()
    await button(page, 'Show on map').tap()
    await expect(page.getByRole('tab', { name: 'Index' })).toBeFocused()
    await expect(map(page)).toBeVisible()

    await page.goto(`/en/brains/${bakery}`)
    await page.getByRole('option').first().tap()
    await expect(page.getByRole('dialog', { name: 'Memory' })).toBeVisible()
    await page.goBack()
    await expect(page.getByRole('dialog', { name: 'Memory' })).toBeHidden()
    await expect(page).toHaveURL(`/brains/${bakery}`)
  })
})

test('an open Brain goes when its reader is removed from the workspace', async ({ page, browser }) => {
  const { uid, api, workspaceId, bakery, entryId } = await withBrains(page)
  const reader = await (await browser.newContext()).newPage()
  await signInQuietly(reader, await addColleague({ uid }))
  await reader.goto(`/en/chat#brains/${bakery}/${entryId}`)
  await expect(reader.getByRole('heading', { name: SUBSCRIPTION })).toBeVisible()
  const { members } = await api.getWorkspaceById(workspaceId)
  const memberIds = members.filter(({ userId }) => userId !== uid).map(({ id }) => id)
  await api.removeWorkspaceMembers(workspaceId, { memberIds })
  await expect(reader.getByText('This Brain doesn’t exist, or you have no access to it.')).toBeVisible()
  await expect(reader.getByText(SUBSCRIPTION)).toHaveCount(0)
  await reader.context().close()
})

test('an edit outlives the session, and whoever leaves during a save waits for it', async ({ page }) => {
  const { bakery, entryId, api, ...person } = await withBrains(page)
  const address = `/en/chat#brains/${bakery}`
  await page.goto(address)
  await page.getByRole('option', { name: SUBSCRIPTION }).click()
  await button(page, 'Edit').click()
  await titleField(page).fill('Written before the session ended')
  await page.context().clearCookies({ name: /zorvan/ })
  await page.reload()
  await expect(page).toHaveURL(/sign-in/)
  await signIn(page, person)
  await expect(titleField(page)).toHaveValue('Written before the session ended')

  await api.updateEntry(entryId, { title: 'Written by somebody else' })
  await expect(titleField(page)).toHaveValue('Written by somebody else')
  await expect(page.getByRole('alert')).toContainText('Written before the session ended')
  await button(page, 'Use this version').click()
  await playMishap({ email: person.email, operation: 'updateEntry', delay: 1500 })
  await button(page, 'Save changes').click()
  await page.keyboard.press('Escape')
  await expect(button(page, 'Edit')).toBeVisible()
  await expect(inspector(page)).toContainText('Written before the session ended')

  await playMishap({
    email: person.email,
    operation: 'updateEntry',
    refuse: { status: 429, code: 'BUSY' },
  })
  // By keyboard, since the notice “Memory saved” may lie over it.
  await button(page, 'Edit').press('Enter')
  await titleField(page).fill('Refused and discarded')
  const refused = page.waitForResponse((response) => response.status() === 429)
  await button(page, 'Save changes').click()
  await refused
  await button(page, 'Cancel').click()
  await button(page, 'Discard').click()
  await button(page, 'Edit').press('Enter')
  await expect(titleField(page)).toHaveValue('Written before the session ended')
})

test('a memory can be edited after a start without a connection', async ({ page }) => {
  const { bakery, entryId } = await withBrains(page)
  await page.route(serviceUrl('/auth/get-session*'), (route) => route.abort())
  await page.goto(`/en/chat#brains/${bakery}/${entryId}`)
  await expect(page.getByText('We can’t reach the service').first()).toBeVisible()
  await page.unroute(serviceUrl('/auth/get-session*'))
  await button(page, 'Edit').click()
  await titleField(page).fill('Typed after a bad start')
  await button(page, 'Save changes').click()
  await expect(inspector(page)).toContainText('Typed after a bad start')
})

test('a pasted text is kept whole, and another window’s text outlives a save', async ({ page, context }) => {
  const { bakery, entryId, api } = await withBrains(page)
  const address = `/en/chat#brains/${bakery}/${entryId}`
  const other = await context.newPage()
  for (const window of [page, other]) {
    await window.goto(address)
    await button(window, 'Edit').click()
  }
  const content = page.getByLabel('Content', { exact: true })
  await content.selectText()
  await page.keyboard.insertText('a'.repeat(5041))
  await expect(inspector(page).getByText('41 characters too many')).toBeVisible()
  await expect(button(page, 'Save changes')).toBeDisabled()
  await titleField(other).fill('From the other window')
  await expect(other.getByText('Not saved')).toBeVisible()

  await content.press('ControlOrMeta+End')
  for (let extra = 0; extra < 41; extra++) await page.keyboard.press('Backspace')
  await button(page, 'Save changes').click()
  await expect(button(page, 'Edit')).toBeVisible()
  expect((await api.getEntry(entryId)).content).toHaveLength(5000)
  await other.reload()
  await expect(titleField(other)).toHaveValue('From the other window')
})

test('a Brain’s first memory leaves the focus with the name that is being typed', async ({ page }) => {
  const { empty, workspaceId, api } = await withBrains(page)
  await page.goto(`/en/chat#brains/${empty}`)
  await button(page, 'Brain actions').click()
  await page.getByRole('menuitem', { name: 'Edit name and description' }).click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Half')
  const ask = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'rye' }
  await api.createMessageAskingAI({ ...ask, brainId: empty, content: 'demo:remember Rye' })
  // Behind the dialog.
  await expect(page.getByPlaceholder('Search memories')).toBeVisible()
  await page.keyboard.type(' a name')
  await expect(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Half a name')
})

test('an abandoned description waits beside a newer one, and a rename leaves that alone', async ({
  page,
}) => {
  const { bakery, api } = await withBrains(page)
  const openForm = async () => {
    await button(page, 'Brain actions').click()
    await page.getByRole('menuitem', { name: 'Edit name and description' }).click()
  }
  await page.goto(`/en/brains/${bakery}`)
  await openForm()
  const description = page.getByLabel('Description')
  await description.fill('Half a sen')
  await page.keyboard.press('Escape')
  await api.update(bakery, { description: 'Written on another device' })
  await openForm()
  await expect(description).toHaveValue('Written on another device')
  await expect(page.getByRole('alert')).toContainText('Half a sen')
  await page.getByLabel('Name').fill('Renamed')
  await button(page, 'Save changes').click()
  await expect(page.getByRole('heading', { name: 'Renamed' }).first()).toBeVisible()
  expect((await api.getBrain(bakery)).description).toBe('Written on another device')
})

test('a memory that was changed elsewhere is not overwritten unseen', async ({ page }) => {
  const { bakery, entryId, api } = await withBrains(page)
  await page.goto(`/en/brains/${bakery}?entry=${entryId}`)
  await button(page, 'Edit').click()
  await page.getByLabel('Content', { exact: true }).fill('Mine')
  // Read before the click, it would be on screen, and the save would replace it.
  const release = await holdBack(page, `/brain-entries/${entryId}`)
  await api.updateEntry(entryId, { content: 'Theirs' })
  await button(page, 'Save changes').click()
  release()
  await expect(page.getByRole('alert')).toContainText('Theirs')
  expect((await api.getEntry(entryId)).content).toBe('Theirs')
  await button(page, 'Save changes').click()
  await expect(button(page, 'Edit')).toBeVisible()
  expect((await api.getEntry(entryId)).content).toBe('Mine')
})
