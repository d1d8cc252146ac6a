import { holdBack, playMishap, signedInPerson } from './localService'
import { serviceUrl, signOut } from './people'
import { button, expect, type Page, test } from './test'
import {
  ask,
  attachPicture,
  field,
  files,
  keptTexts,
  messages,
  newChat,
  openConversation,
  PICTURE,
  pickModel,
  row,
  storedDrafts,
} from './writing'

async function write(page: Page, text: string) {
  await field(page).fill(text)
  await attachPicture(page)
}

test('text and files wait in their conversation, also over a reload', async ({ page }) => {
  await openConversation(page)
  await write(page, 'What is in this picture?')
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(files(page)).toHaveCount(0)
  await expect(field(page)).toHaveText('')
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toHaveText('What is in this picture?')
  await expect(files(page)).toHaveCount(1)
  // Another release may store something else.
  const odd = await page.evaluate(() => {
    const key = Object.keys(localStorage).find((each) => /^ombrix:unsent:.*:text:/.test(each))!
    const text = JSON.parse(localStorage[key])
    const odd = { ...text, id: 'odd', writtenAt: text.writtenAt + 1, files: [{ id: 'untyped' }] }
    localStorage.setItem(`${key}-odd`, JSON.stringify(odd))
    localStorage.setItem(`${key}-cut`, '{"id":')
    return `${key}-odd`
  })
  await page.keyboard.press('Control+KeyK')
  await expect(page).toHaveURL(/#search$/)
  await page.reload()
  expect(await page.evaluate((key) => localStorage.getItem(key), odd)).toContain('untyped')
  await expect(files(page)).toHaveCount(1)
  // The search has had the focus since the reload. The text goes on at its end.
  await expect(page.getByRole('combobox')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.keyboard.type('!')
  await expect(field(page)).toHaveText('What is in this picture?!')
  await field(page).press('Enter')
  await expect(messages(page).nth(2)).toContainText('What is in this picture?')
  await expect(messages(page).nth(2).getByRole('img').first()).toBeVisible()
  await page.reload()
  await expect(messages(page).last()).toBeVisible()
  await expect(field(page)).toHaveText('')
  await expect(files(page)).toHaveCount(0)
})

test('drafts of the application before this one stand in their places', async ({ page }) => {
  const { uid, workspaceId, conversationId } = await openConversation(page)
  await field(page).fill('Written here')
  await expect.poll(() => storedDrafts(page)).toContain('Written here')
  const text = (value: string) => ({ type: 'text', text: value })
  const mention = { type: 'mention', attrs: { id: 'a', label: 'Alder 4', mentionSuggestionChar: '@' } }
  const draft = (...content: object[]) => ({
    v: 1,
    json: { type: 'doc', content: [{ type: 'paragraph', content }] },
    text: '',
    updatedAt: 1,
  })
  const before = {
    [`${uid}:${workspaceId}:${conversationId}`]: draft(text('Written before')),
    [`${uid}:${workspaceId}:new`]: draft(mention, text(' Two'), { type: 'hardBreak' }, text('lines')),
    [`somebody:${workspaceId}:new`]: draft(text('Somebody else')),
    odd: null,
  }
  const store = () =>
    page.evaluate((drafts) => {
      localStorage['ombrix:composer-drafts'] = drafts
    }, JSON.stringify(before))
  await store()
  await page.reload()
  await expect(keptTexts(page)).toHaveText([/Written before/])
  await expect(field(page)).toHaveText('Written here')
  await newChat(page)
  await expect(field(page)).toHaveText('Alder 4 Two\nlines', { useInnerText: true })
  await field(page).press('!')
  await expect.poll(() => storedDrafts(page)).toContain('lines!')
  // As a window does in which the application before this one is still open.
  await store()
  await page.reload()
  await expect(field(page)).toContainText('lines!')
  await expect(keptTexts(page)).toHaveCount(0)
  await signOut(page, { unsent: 3 })
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toMatch(/Written|Somebody/)
})

test('the first letter after a press on another conversation stands there', async ({ page }) => {
  await openConversation(page)
  await row(page, 'Conversation 2')
    .getByRole('link')
    .evaluate(async (link: HTMLElement) => {
      link.click()
      // A key comes as a task of its own.
      await new Promise((resolve) => {
        addEventListener('message', resolve, { once: true })
        postMessage(null)
      })
      document.execCommand('insertText', false, 'W')
    })
  await page.keyboard.type('here to?')
  await expect(field(page)).toHaveText('Where to?')
})

test('a file waits in its conversation also when the model that answered there last takes none', async ({
  page,
}) => {
  await openConversation(page)
  await pickModel(page, 'Dogwood 70B')
  await ask(page, 'Hello')
  await expect(messages(page).last()).toContainText('Dogwood 70B')
  await pickModel(page, 'Alder 4')
  await write(page, 'What is in this picture?')
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(files(page)).toHaveCount(0)
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(page.getByRole('button', { name: /^Choose a model/ })).toContainText('Dogwood 70B')
  await expect(files(page)).toHaveCount(1)
})

test('an upload goes on while one looks elsewhere', async ({ page }) => {
  await openConversation(page)
  // What keeps the file must not end with the first chat page.
  await page.getByRole('button', { name: /^Laboratory/ }).click()
  await page.getByRole('button', { name: /^Council/ }).click()
  await page.getByRole('link', { name: 'Start a Council' }).click()
  await page.getByRole('link', { name: 'Back to chat' }).click()
  await row(page, 'Conversation 1').getByRole('link').click()
  const pick = (name: string) => page.locator('input[type=file]').setInputFiles({ ...PICTURE, name })
  const release = await holdBack(page, '/assets')
  await pick('plan.png')
  await pick('map.png')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(page.locator('[data-slot=attachment]')).toHaveCount(0)
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(page.locator('[data-slot=attachment]')).toHaveCount(2)
  await row(page, 'Conversation 2').getByRole('link').click()
  release()
  await expect.poll(() => storedDrafts(page)).toMatch(/plan.png.*map.png/)
  await page.reload()
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(files(page)).toHaveCount(2)
})

test('closing the page asks while a file is uploading, and a sign-out drops the file', async ({ page }) => {
  await openConversation(page)
  // Never answers.
  await page.route(serviceUrl('/assets'), () => {})
  await page.locator('input[type=file]').setInputFiles(PICTURE)
  await expect(page.locator('[data-slot=attachment][data-state=uploading]')).toBeVisible()
  const asksBeforeClosing = () =>
    page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))
  expect(await asksBeforeClosing()).toBe(true)
  await signOut(page)
  await expect.poll(asksBeforeClosing).toBe(false)
})

test('a draft that one window has sent is gone from the other', async ({ page, context }) => {
  await openConversation(page)
  await field(page).fill('Only once')
  await expect.poll(() => storedDrafts(page)).toContain('Only once')
  const other = await context.newPage()
  await other.goto(page.url())
  await expect(field(other)).toHaveText('Only once')
  await field(page).press('Enter')
  await expect(field(other)).toHaveText('')
})

test('two windows write apart, and what a closed one leaves is kept', async ({ page }) => {
  // Many pages to load.
  test.slow()
  const { conversationId } = await openConversation(page)
  const other = await page.context().newPage()
  for (const address of [`/en/chat/${conversationId}`, '/en/chat']) {
    for (const each of [page, other]) {
      await each.goto(address)
      await expect(field(each)).toHaveText('')
    }
    await field(page).fill('Written here')
    await expect.poll(() => storedDrafts(page)).toContain('Written here')
    await field(other).fill('Written there')
    // A reloading window looks closed for a moment.
    await Promise.all([other.reload(), page.reload()])
    await expect(field(other)).toHaveText('Written there')
    await expect(field(page)).toHaveText('Written here')
    for (const each of [page, other]) await expect(keptTexts(each)).toHaveCount(0)
  }
  await other.close()
  await page.reload()
  await expect(field(page)).toHaveText('Written here')
  await expect(keptTexts(page)).toHaveText([/Written there/])
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toHaveText('Written here')
  await expect(keptTexts(page)).toHaveText([/Written there/])
})

test('what a closed window has left shows in one of two that open together', async ({ page, context }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await field(page).fill('Only once')
  await expect.poll(() => storedDrafts(page)).toContain('Only once')
  const windows = [await context.newPage(), await context.newPage()]
  await page.close()
  await Promise.all(windows.map((each) => each.goto('/en/chat')))
  const texts = () => Promise.all(windows.map((each) => field(each).innerText()))
  await expect.poll(async () => (await texts()).sort().join()).toMatch(/^\s*,Only once$/)
  for (const each of windows) await expect(keptTexts(each)).toHaveCount(0)
})

test('undo does not bring back what was sent', async ({ page }) => {
  await openConversation(page)
  await field(page).pressSequentially('Sent')
  await field(page).press('Enter')
  await field(page).fill('Next')
  await field(page).press('ControlOrMeta+z')
  await expect(field(page)).toHaveText('')
  await field(page).press('ControlOrMeta+z')
  await expect(field(page)).toHaveText('')
})

test('what is typed before the editor has loaded stays in its conversation', async ({ page }) => {
  const { conversationId } = await openConversation(page)
  await field(page).fill('A draft')
  await expect.poll(() => storedDrafts(page)).toContain('A draft')
  let load = () => {}
  const isAwaited = new Promise<void>((resolve) => {
    load = resolve
  })
  // Chunks are named by their hash, so the editor's is known by its content.
  await page.route('**/assets/*.js', async (route) => {
    const response = await route.fetch()
    if ((await response.text()).includes('data-composer-suggestions-anchor')) await isAwaited
    await route.fulfill({ response })
  })
  await page.reload()
  await expect(messages(page).last()).toBeVisible()
  await expect(field(page)).toHaveCount(0)
  await page.keyboard.type(' with more!')
  await page.keyboard.press('Backspace')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(page).not.toHaveURL(new RegExp(conversationId))
  load()
  await expect(field(page)).toHaveText('')
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toHaveText('A draft with more')
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

test('what two windows write after a first question stays with them when its conversation gets an id', async ({
  page,
  context,
}) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  // Two windows of one process, of which only one hears from the service.
  await context.routeWebSocket(/socket\.io/, (socket) => socket.close())
  const opened = context.waitForEvent('page')
  await page.evaluate(() => void window.open('/en/chat'))
  const other = await opened
  const release = await holdBack(page, '/messages/ask')
  await ask(page, 'Translate this letter')
  await row(other, 'Translate this letter').getByRole('link').click()
  await expect(messages(other)).toHaveCount(1)
  const address = page.url()
  await field(page).fill('Written here')
  await field(other).fill('Written there')
  release()
  for (const [each, text] of [
    [page, 'Written here'],
    [other, 'Written there'],
  ] as const) {
    await expect(each).toHaveURL(/chat\/[\da-f-]{36}$/)
    await each.reload()
    await expect(field(each)).toHaveText(text)
  }
  const late = await context.newPage()
  await late.goto(address)
  await expect(messages(late)).toHaveCount(2)
})

test('what is being written when a first question arrives stays in its conversation', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  const release = await holdBack(page, '/messages/ask')
  await ask(page, 'Translate this letter')
  await expect(messages(page)).toHaveCount(1)
  await field(page).fill('And this one')
  release()
  await expect(page).toHaveURL(/chat\/[\da-f-]{36}$/)
  await page.reload()
  await expect(field(page)).toHaveText('And this one')
})

test('a first question arrives while a file is uploading for the next one', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  const answer = await holdBack(page, '/messages/ask')
  const upload = await holdBack(page, '/assets')
  await ask(page, 'Translate this letter')
  await expect(messages(page)).toHaveCount(1)
  await page.locator('input[type=file]').setInputFiles(PICTURE)
  await expect(page.locator('[data-slot=attachment]')).toHaveCount(1)
  answer()
  await expect(page).toHaveURL(/chat\/[\da-f-]{36}$/)
  upload()
  await expect(files(page)).toHaveCount(1)
})

const fillStorage = (page: Page) =>
  page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })

test('with a full storage, closing the page asks as soon as something is typed, and a sign-out deletes it', async ({
  page,
}) => {
  await openConversation(page)
  await field(page).fill('Stored')
  await expect.poll(() => storedDrafts(page)).toContain('Stored')
  await fillStorage(page)
  await field(page).fill('Only in memory')
  await expect(button(page, 'Send')).toBeEnabled()
  const close = () => dispatchEvent(new Event('beforeunload', { cancelable: true }))
  expect(await page.evaluate(close)).toBe(false)
  await signOut(page, { unsent: 1 })
  await expect.poll(() => storedDrafts(page)).not.toContain('Stored')
})

test('a full storage loses no draft while the window is open', async ({ page, context }) => {
  await openConversation(page)
  await field(page).fill('The first')
  await expect.poll(() => storedDrafts(page)).toContain('The first')
  await fillStorage(page)
  await field(page).fill('The first goes on')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(field(page)).toHaveText('')
  await field(page).fill('The second')
  await row(page, 'Conversation 1').getByRole('link').click()
  await expect(field(page)).toHaveText('The first goes on')
  await row(page, 'Conversation 2').getByRole('link').click()
  await expect(field(page)).toHaveText('The second')

  await row(page, 'Conversation 1').getByRole('link').click()
  const other = await context.newPage()
  await other.goto(page.url())
  await expect(field(other)).toHaveText('The first')
  await field(other).press('Enter')
  await expect(messages(page)).toHaveCount(4)
  await expect(field(page)).toHaveText('The first goes on')
})

test('a new Brain’s words and the one chosen for the next chat survive a stray press and a reload', async ({
  page,
}) => {
  const { api, workspaceId } = await openConversation(page)
  await page.goto('/en/chat')
  await button(page, 'Brains').click()
  await button(page, 'Create a Brain').click()
  await page.getByLabel('Name').fill('Kitchen')
  await page.getByLabel('Description').fill('What we cook, and for whom')
  await page.mouse.click(5, 5)
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(page, 'Create a Brain').click()
  await expect(page.getByLabel('Description')).toHaveValue('What we cook, and for whom')
  await button(page, 'Cancel').click()
  await button(page, 'Create a Brain').click()
  await expect(page.getByLabel('Name')).toHaveValue('')
  await button(page, 'Cancel').click()

  await api.create({ workspaceId, name: 'Garden' })
  await button(page, 'Brain').click()
  await page.getByRole('option', { name: /Garden/ }).click()
  await expect(button(page, 'Brains: Garden')).toBeVisible()
  await page.reload()
  await expect(button(page, 'Brains: Garden')).toBeVisible()
})

test('what is typed before the workspace is known stands apart from the kept draft, and is sent once', async ({
  page,
}) => {
  await signedInPerson(page)
  // Without a stored cache the workspaces have to be read first.
  await page.addInitScript(() => Object.defineProperty(window, 'indexedDB', { value: undefined }))
  await page.goto('/en/chat')
  await field(page).fill('Kept before')
  await expect.poll(() => storedDrafts(page)).toContain('Kept before')
  const release = await holdBack(page, '/workspaces')
  await page.reload()
  await field(page).fill('Typed early')
  release()
  await expect(keptTexts(page)).toContainText('Kept before')
  await expect(field(page)).toHaveText('Typed early')
  await field(page).press('Enter')
  await expect(messages(page).first()).toContainText('Typed early')
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(messages(page)).toHaveCount(0)
  await expect(field(page)).toHaveText('')
  await expect(keptTexts(page)).toHaveCount(1)
})

test('what is written while the service is out of reach outlives a reload', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await expect(field(page)).toBeVisible()
  await page.route(serviceUrl('/**'), (route) => route.abort())
  await page.reload()
  await field(page).fill('Written on the train')
  await page.reload()
  await expect(field(page)).toHaveText('Written on the train')
  await page.unrouteAll()
  await page.reload()
  await expect(row(page, 'Written on the train')).toHaveCount(0)
  await expect(field(page)).toHaveText('Written on the train')
  await expect(keptTexts(page)).toHaveCount(0)
})

test('a question sent while the page is loading goes out by itself, unless one writes on', async ({
  page,
}) => {
  await signedInPerson(page)
  await page.addInitScript(() => Object.defineProperty(window, 'indexedDB', { value: undefined }))
  const release = await holdBack(page, '/workspaces')
  await page.goto('/en/chat')
  await field(page).fill('Early')
  await field(page).press('Enter')
  await expect(page.getByRole('button', { name: 'Send' })).toBeDisabled()
  await field(page).press('!')
  await expect(page.getByRole('button', { name: 'Send' })).toBeEnabled()
  await field(page).press('Enter')
  release()
  await expect(messages(page).first()).toContainText('Early!')
  await expect(field(page)).toHaveText('')
})

test('short fields keep what is typed over a reload, and a refused name can be tried again', async ({
  page,
}) => {
  const { email } = await openConversation(page)
  const name = page.getByRole('textbox', { name: 'Name' })
  const trait = page.getByLabel('The assistant’s traits')
  await button(page, 'Folders').click()
  await button(page, 'New folder').click()
  await name.fill('Kitchen')
  await page.goto('/en/chat#settings/instructions')
  await trait.fill('Patient with beg')
  await page.reload()
  await expect(trait).toHaveValue('Patient with beg')
  await page.keyboard.press('Escape')
  await button(page, 'New folder').click()
  await expect(name).toHaveValue('Kitchen')

  await playMishap({ operation: 'updateConversation', email, refuse: { status: 503, code: 'BUSY' } })
  await row(page, 'Conversation 2').hover()
  await row(page, 'Conversation 2').getByRole('button').click()
  await page.getByRole('menuitem', { name: 'Rename' }).click()
  await page.getByRole('textbox', { name: 'Rename' }).fill('Blue sky')
  await page.keyboard.press('Enter')
  await button(page, 'Try again').click()
  await expect(page.getByRole('button', { name: 'Try again' })).toBeHidden()
  await page.reload()
  await expect(row(page, 'Blue sky')).toBeVisible()
})
