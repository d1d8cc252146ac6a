import {
  addColleague,
  apiOf,
  fillWorkspace,
  holdBack,
  openConnected,
  playMishap,
  signedInPerson,
  signInQuietly,
} from './localService'
import { WITH_MOTION } from './motion'
import { devices, expect, type Page, test } from './test'
import { textsOf } from './texts'
import { messages, openConversation } from './writing'

const question = (page: Page) => messages(page).first()
const answer = (page: Page) => messages(page).last()

/** A chat in a language, with the names that its controls have there. */
async function openChat(page: Page, locale: string) {
  const person = await signedInPerson(page)
  await addColleague(person)
  await page.goto(`/${locale}/chat`)
  const text = textsOf(locale)
  const button = (key: string) => page.getByRole('button', { name: text(key), exact: true })
  const composer = page.locator('.composer-text')

  async function ask(words: string) {
    await composer.fill(words)
    await expect(button('send')).toBeEnabled()
    await button('send').click()
    await expect(composer).toHaveText('')
  }
  /** The answer is complete once something can be done with it. */
  const answered = (count: number) =>
    expect(
      messages(page)
        .nth(count - 1)
        .getByRole('button', { name: text('regenerate') }),
    ).toBeEnabled({ timeout: 20_000 })
  return { person, text, button, composer, ask, answered }
}

const places = [
  { name: 'desktop, English', locale: 'en', isPhone: false },
  { name: 'phone, Persian', locale: 'fa', isPhone: true },
]

for (const place of places) {
  test.describe(place.name, () => {
    const { viewport, hasTouch, isMobile, userAgent } = devices['Pixel 7']
    if (place.isPhone) test.use({ viewport, hasTouch, isMobile, userAgent, ...WITH_MOTION })

    test('ask, queue, edit, regenerate, branch, share and copy', async ({ page, context, browser }) => {
      // Seven answers are written on the way.
      test.slow()
      await context.grantPermissions(['clipboard-read', 'clipboard-write'])
      const { text, button, composer, ask, answered } = await openChat(page, place.locale)

      // It is still being answered when the second is asked, however slow the machine.
      await ask('First question demo:slow')
      await expect(button('stop-generating')).toBeVisible()
      await ask('Second question')
      await expect(page.getByRole('list', { name: text('queued-messages') })).toContainText('Second question')
      // Without writing in between, a press so soon would count as a second one on “Send”.
      await composer.fill('Third question')
      await composer.fill('')
      await button('stop-generating').click()
      await expect(messages(page)).toHaveCount(4, { timeout: 20_000 })
      await answered(4)

      // An earlier question is asked anew; what came after it goes.
      await question(page).hover()
      await question(page)
        .getByRole('button', { name: text('edit-message') })
        .click()
      await expect(composer).toHaveText('First question demo:slow')
      await composer.fill('Better question')
      await button('send').click()
      await expect(page.getByRole('alertdialog')).toContainText(/[2۲]/)
      await button('replace-turn-confirm').click()
      await expect(question(page)).toContainText('Better question')
      await expect(messages(page)).toHaveCount(2)
      await answered(2)
      await expect(answer(page)).toContainText('Better question')
      await expect(composer).toHaveText('')

      const regenerate = answer(page).getByRole('button', { name: text('regenerate') })
      await answer(page).hover()
      await regenerate.click()
      await expect(page.getByRole('option', { name: 'Birch 2.5', exact: true })).toBeVisible()
      // A click elsewhere closes the popup and keeps the focus.
      await composer.click()
      await expect(page.getByRole('option')).toHaveCount(0)
      await expect(composer).toBeFocused()
      await answer(page).hover()
      await regenerate.click()
      await page.getByRole('option', { name: 'Birch 2.5', exact: true }).click()
      await expect(answer(page).locator('header')).toContainText('Birch 2.5')
      await answered(2)

      await answer(page).hover()
      await answer(page)
        .getByRole('button', { name: text('copy-to-clipboard') })
        .first()
        .click()
      expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('Better question')

      await answer(page)
        .getByRole('button', { name: text('export') })
        .click()
      const download = page.waitForEvent('download')
      await page.getByRole('menuitem', { name: 'Markdown' }).click()
      expect((await download).suggestedFilename()).toMatch(/^\S+_[\w-]+\.md$/)
      await page.keyboard.press('Escape')

      const original = page.url()
      await answer(page).hover()
      await answer(page)
        .getByRole('button', { name: text('branch-in-new-chat') })
        .click()
      await expect(page).not.toHaveURL(original)
      await expect(page.getByRole('listitem').filter({ hasText: text('branch-opened') })).toBeVisible()
      await expect(answer(page)).toContainText('Better question')

      await button('share-conversation').click()
      const link = await page.getByRole('textbox', { name: text('share-link') }).inputValue()
      const visitor = await (await browser.newContext()).newPage()
      await visitor.goto(link)
      await expect(answer(visitor)).toContainText('Better question')
      await expect(visitor.locator('a[href*="/auth/sign-in"]')).toBeVisible()
      await visitor.context().close()

      await page.goto(link)
      await button('fork-conversation').click()
      await page.getByRole('option').first().click()
      await expect(page).toHaveURL(/\/chat\/[\w-]+$/)
      await expect(answer(page)).toContainText('Better question')
      await ask('Third question')
      await answered(4)
    })
  })
}

test('what the service refuses to do with a message is told, and nothing is lost', async ({ page }) => {
  const { person, text, composer, button, ask, answered } = await openChat(page, 'en')
  await ask('A question')
  await answered(2)
  let count = 0

  async function refuse(operation: string, act: () => Promise<void>) {
    const code = `Refusal number ${++count}`
    await playMishap({ operation, email: person.email, refuse: { status: 422, code } })
    await act()
    await expect(page.getByText(code)).toBeVisible()
  }
  const onAnswer = (key: string) => async () => {
    await answer(page).hover()
    await answer(page)
      .getByRole('button', { name: text(key) })
      .click()
  }

  await refuse('regenerateMessage', async () => {
    await onAnswer('regenerate')()
    await expect(page.getByRole('option').first()).toBeVisible()
    await page.keyboard.press('Enter')
  })
  await expect(answer(page)).toContainText('You asked: "A question"')

  await refuse('regenerateMessage', async () => {
    await composer.press('ArrowUp')
    await expect(composer).toHaveText('A question')
    await composer.fill('An edited question')
    await composer.press('Enter')
  })
  await expect(question(page)).toContainText('A question')
  await expect(composer).toHaveText('An edited question')
  await composer.press('Escape')

  await refuse('branchConversation', onAnswer('branch-in-new-chat'))
  await refuse('downloadMessageExport', async () => {
    await onAnswer('export')()
    await page.getByRole('menuitem', { name: 'PDF' }).click()
    await page.keyboard.press('Escape')
  })

  await page.getByRole('switch', { name: text('asking-ai') }).click()
  await ask('A comment')
  const comment = messages(page).filter({ hasText: 'A comment' })
  await comment.hover()
  await refuse('deleteMessage', async () => {
    await comment.getByRole('button', { name: text('delete-comment') }).click()
    await button('delete').click()
  })
  await expect(comment).toBeVisible()
  await comment.hover()
  await comment.getByRole('button', { name: text('delete-comment') }).click()
  await button('delete').click()
  await expect(comment).toHaveCount(0)
})

test('a comment can be deleted while another one is being deleted', async ({ page }) => {
  const { api, conversationId } = await openConversation(page)
  await holdBack(page, /\/messages\/[\w-]+$/)
  const comments = ['First note', 'Second note']
  for (const content of comments) await api.createMessage({ conversationId, content, trackingId: content })
  for (const comment of comments) {
    const note = messages(page).filter({ hasText: comment })
    await note.hover()
    await note.getByRole('button', { name: 'Delete comment' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  }
  await expect(messages(page)).toHaveCount(2)
})

test('a closed question whether to ask again doesn’t return with a colleague’s next message', async ({
  page,
  browser,
}) => {
  const person = await openConversation(page)
  const { conversationId } = person
  const other = await browser.newPage()
  await signInQuietly(other, await addColleague(person))
  const comment = (content: string) =>
    apiOf(other).createMessage({ conversationId, content, trackingId: content })
  const dialog = page.getByRole('alertdialog')

  const { userMessage } = await comment('A typo')
  await expect(messages(page)).toHaveCount(3)
  await messages(page).nth(1).hover()
  await messages(page).nth(1).getByRole('button', { name: 'Regenerate' }).click()
  await page.getByRole('option').first().click()
  await expect(dialog).toContainText('1 message that follows')
  await apiOf(other).deleteMessage(userMessage.id)
  await expect(dialog).toHaveCount(0)
  await comment('No typo')
  await expect(messages(page)).toHaveCount(3)
  await expect(dialog).toHaveCount(0)
})

test('chatting lasts for one conversation, and neither loses files nor hides an edit', async ({ page }) => {
  const { composer, ask, answered } = await openChat(page, 'en')
  const toggle = page.getByRole('switch', { name: 'Ask a model' })
  await ask('First')
  await answered(2)
  const file = { name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') }
  await page.locator('input[type=file]').setInputFiles(file)
  await toggle.click()
  await expect(page.getByText('plan.pdf')).toHaveCount(0)
  await ask('Only a comment')
  await toggle.click()
  await expect(page.getByText('plan.pdf')).toBeVisible()
  await toggle.click()
  await composer.press('ArrowUp')
  await expect(composer).toHaveText('First')
  await expect(toggle).toHaveCount(0)
  await composer.press('Escape')
  await expect(toggle).not.toBeChecked()
  await composer.fill('For the others')
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(composer).toHaveText('')
  await page.goBack()
  await expect(composer).toHaveText('For the others')
  await expect(toggle).not.toBeChecked()

  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(composer).toHaveText('')
  await ask('Second')
  await answered(2)
  await expect(toggle).toBeChecked()
})

test('a slow branch takes nobody out of a sentence', async ({ page }) => {
  const { composer, ask, answered } = await openChat(page, 'en')
  await ask('First')
  await answered(2)
  const release = await holdBack(page, /\/branch$/)
  const original = page.url()
  await answer(page).hover()
  await answer(page).getByRole('button', { name: 'Continue in a new conversation' }).click()
  await composer.pressSequentially('Half a sentence')
  release()
  const notice = page.locator('[data-sonner-toast]', { hasText: 'The new conversation is ready' })
  await expect(notice).toBeVisible()
  await expect(composer).toHaveText('Half a sentence')
  await expect(page).toHaveURL(original)
  await notice.getByRole('button', { name: 'Open' }).click()
  await expect(page).not.toHaveURL(original)
})

test('a notice says how an answer elsewhere has ended', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  const { workspaceId, conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
  await openConnected(page, '/en/chat')
  const api = apiOf(page)
  const ask = { workspaceId, conversationId, folderId: null, askFrom: 'AUTO' }
  const notice = page.locator('[data-sonner-toast]')
  for (const [content, ending] of [
    ['demo:hang', 'The answer was stopped'],
    ['demo:error', 'This answer couldn’t be finished'],
    ['Hello', 'has answered'],
  ] as const) {
    await api.createMessageAskingAI({ ...ask, trackingId: content, content })
    if (content === 'demo:hang') await api.stopStream(conversationId)
    await expect(notice).toContainText(ending)
  }
  await api.initializeCouncil()
  const [preset] = await api.getCouncilPresets()
  const council = { trackingId: 'council', preset: preset!.key, prompt: 'demo:hang', useWebSearch: false }
  await api.askCouncil(council)
  const { conversations } = await api.getCouncilConversations({ page: 1, limit: 1 })
  await api.stopStream(conversations[0]!.id)
  await expect(notice.filter({ hasText: 'The answer was stopped' })).toBeVisible()
})

test('editing leaves the draft alone, and Escape ends it', async ({ page }) => {
  const { composer, ask, answered } = await openChat(page, 'en')
  await ask('Question one')
  await answered(2)
  await composer.press('ArrowUp')
  await expect(composer).toHaveText('Question one')
  await composer.press('Escape')
  await expect(composer).toHaveText('')

  await composer.fill('A draft')
  // Whoever clicks a switch writes on.
  await page.getByRole('switch').dblclick()
  await page.keyboard.type(' with a file')
  const file = { name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') }
  await page.locator('input[type=file]').setInputFiles(file)
  await question(page).hover()
  await question(page).getByRole('button', { name: 'Edit message' }).click()
  await expect(composer).toHaveText('Question one')
  await expect(page.getByText('plan.pdf')).toHaveCount(0)
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect(composer).toHaveText('A draft with a file')
  await expect(page.getByText('plan.pdf')).toBeVisible()
})

test('an edit waits for another window’s answer, and stays when its question is gone', async ({
  page,
  context,
}) => {
  const { composer, ask, answered } = await openChat(page, 'en')
  await ask('Question one')
  await answered(2)
  const other = await context.newPage()
  await other.goto(page.url())
  await composer.press('ArrowUp')
  await composer.pressSequentially(', edited here')

  const otherComposer = other.locator('.composer-text')
  await otherComposer.fill('demo:slow')
  await otherComposer.press('Enter')
  await expect(messages(page)).toHaveCount(4)
  await composer.press('Enter')
  await expect(page.getByText('Another answer is still being written')).toBeVisible()
  await other.getByRole('button', { name: 'Stop the answer' }).click()
  await expect(question(other).getByRole('button', { name: 'Edit message' })).toBeAttached()

  await question(other).hover()
  await question(other).getByRole('button', { name: 'Edit message' }).click()
  await otherComposer.fill('Edited there')
  await otherComposer.press('Enter')
  await other.getByRole('button', { name: 'Delete and ask again' }).click()
  await expect(question(page)).toContainText('Edited there')
  await expect(page.getByText('This message no longer exists')).toBeVisible()
  await expect(composer).toHaveText('Question one, edited here')
  await expect(page.getByRole('button', { name: 'Use it here' })).toBeVisible()
  await expect(page.getByText('Edit message', { exact: true })).toHaveCount(0)
})

test('Back and forward lead through search and conversations, and everything is where it was', async ({
  page,
}) => {
  const { composer, ask, answered } = await openChat(page, 'en')
  await ask('Apples')
  await answered(2)
  const apples = page.url()
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(messages(page)).toHaveCount(0)
  await ask('Pears')
  await answered(2)
  const pears = page.url()
  await composer.fill('A draft about pears')

  const search = page.getByRole('dialog', { name: 'Search conversations' })
  await page.keyboard.press('Control+k')
  await search.getByRole('combobox').fill('apples')
  await expect(search.getByRole('option')).toHaveCount(1)
  await page.goBack()
  await expect(search).toBeHidden()
  await expect(composer).toHaveText('A draft about pears')
  await page.goForward()
  await search.getByRole('combobox').fill('p')
  await expect(search.getByRole('option')).toHaveText([/Pears/, /Apples/])
  // As Safari reports keys that end a composition.
  for (const key of ['Enter', 'Escape'])
    await search.getByRole('combobox').dispatchEvent('keydown', { key, keyCode: 229 })
  await page.keyboard.press('ArrowDown')
  await expect(search.getByRole('option', { selected: true })).toContainText('Apples')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(apples)
  await expect(question(page)).toContainText('Apples')
  await expect(composer).toHaveText('')

  await page.goBack()
  await expect(page).toHaveURL(new RegExp(pears))
  await expect(question(page)).toContainText('Pears')
  await expect(composer).toHaveText('A draft about pears')

  await page.goBack()
  await expect(page).toHaveURL(apples)

  // What has been deleted doesn't come back by the history, nor does Back end there.
  await page.getByRole('link', { name: 'Pears' }).click()
  await expect(page).toHaveURL(pears)
  await page.getByRole('link', { name: 'Apples' }).click()
  await expect(page).toHaveURL(apples)
  await page.keyboard.press('Control+k')
  await expect(search).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(apples)
  await page.keyboard.press('Control+Shift+Backspace')
  await page.getByRole('button', { name: 'Delete', exact: true }).click()
  await expect(page).toHaveURL(/\/chat$/)
  await page.goBack()
  await expect(page).toHaveURL(pears)
  await page.goBack()
  await expect(page).toHaveURL(/\/chat$/)
  await expect(messages(page)).toHaveCount(0)

  // Whoever asks for a new chat in a new chat writes on.
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await page.keyboard.type('On')
  await expect(composer).toHaveText('On')

  // Whoever leaves before the service has named the new conversation finds it all the same.
  await page.getByRole('link', { name: 'Pears' }).click()
  await expect(page).toHaveURL(pears)
  await page.getByRole('button', { name: 'New chat', exact: true }).click()
  await expect(page).toHaveURL(/\/chat$/)
  const letGo = await holdBack(page, '/messages/ask')
  await composer.fill('Plums')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/local-conversation/)
  await page.goBack()
  await expect(question(page)).toContainText('Pears')
  letGo()
  await expect(page.getByRole('link', { name: 'Plums' })).toHaveAttribute('href', /\/chat\/[\w-]+$/)
  await page.goForward()
  await expect(question(page)).toContainText('Plums')
  await expect(page).not.toHaveURL(/local-conversation/)
})

test.describe('with a back button', () => {
  const { viewport, hasTouch, isMobile, userAgent } = devices['iPhone 13']
  test.use({ viewport, hasTouch, isMobile, userAgent, ...WITH_MOTION })

  test('Back closes what lies over a conversation, then leaves it', async ({ page }) => {
    const { button, ask, answered } = await openChat(page, 'en')
    await ask('Apples')
    await answered(2)
    await button('toggle-sidebar').last().tap()
    await button('new-chat').tap()
    await expect(page).toHaveURL(/\/chat$/)
    await ask('Pears')
    await answered(2)
    await button('toggle-sidebar').last().tap()
    const drawer = page.locator('.main-sidebar.is-drawer-open')
    await page.getByRole('region', { name: 'Workspace' }).getByRole('button').tap()
    const workspaces = page.locator('[role="dialog"][data-state="open"]')
    await expect(workspaces).toBeVisible()
    const back = () => page.evaluate(() => history.back())
    await back()
    await expect(workspaces).toBeHidden()
    await expect(drawer).toBeVisible()
    await back()
    await expect(drawer).toBeHidden()
    await expect(question(page)).toContainText('Pears')
    await back()
    await expect(question(page)).toContainText('Apples')
  })

  test('Back leads from a list to its settings tab, to the menu, and out of the settings', async ({
    page,
  }) => {
    const { button } = await openChat(page, 'en')
    await button('toggle-sidebar').last().tap()
    await page.getByRole('region', { name: 'Profile' }).getByRole('button').tap()
    await page.getByRole('button', { name: 'Preferences' }).tap()
    await page.getByRole('combobox', { name: 'Language' }).tap()
    const languages = page.getByRole('listbox')
    await expect(languages).toBeVisible()
    const back = () => page.evaluate(() => history.back())
    await back()
    await expect(languages).toBeHidden()
    await expect(page).toHaveURL(/#settings\/preferences$/)
    await back()
    await expect(page).toHaveURL(/#settings$/)
    await expect(page.getByRole('dialog', { name: 'Settings' })).toBeVisible()
    await back()
    await expect(page.getByRole('dialog', { name: 'Settings' })).toBeHidden()
    await expect(page).toHaveURL(/\/chat$/)
  })

  test('on the first page of a visit, Back closes what is open and then leaves the site', async ({
    page,
  }) => {
    const { uid } = await signedInPerson(page)
    const { workspaceId, conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
    const look = { iconName: 'icon-[solar--folder-bold]', iconColor: '#F97316' }
    await apiOf(page).createFolder({ workspaceId, name: 'Travel', ...look })
    await page.goto('/en/chat')
    await expect(page.locator('[data-conversation-id]')).toBeAttached()
    await page.reload()
    const drawer = page.locator('.main-sidebar.is-drawer-open')
    const dialog = page.getByRole('dialog')
    const back = () => page.evaluate(() => history.back())
    await page.getByRole('button', { name: 'Folders' }).tap()
    await page.getByRole('button', { name: 'Travel', exact: true }).tap()
    await expect(page.getByText('This folder is empty')).toBeVisible()
    await back()
    await expect(page.getByText('This folder is empty')).toBeHidden()
    await expect(drawer).toBeVisible()
    await back()
    await expect(drawer).toBeHidden()
    await page.getByRole('button', { name: /^Choose a model/ }).tap()
    await expect(dialog).toBeVisible()
    await back()
    await expect(dialog).toBeHidden()
    await expect(page).toHaveURL(/\/chat$/)
    await page.goBack()
    await expect(page).toHaveURL('about:blank')

    await page.goto('/en/chat#settings')
    await expect(dialog).toBeVisible()
    await back()
    await expect(dialog).toBeHidden()
    await expect(page).toHaveURL(/\/chat$/)

    await page.goto(`/en/chat/${conversationId}`)
    await page.getByRole('button', { name: 'Messages', exact: true }).tap()
    await expect(dialog).toBeInViewport()
    await back()
    await expect(dialog).not.toBeInViewport()
    await expect(page).toHaveURL(new RegExp(conversationId))
  })

  test('Back leaves a page without a sidebar at once', async ({ page }) => {
    await page.goto('/en/auth/sign-in')
    await page.getByRole('link', { name: 'Create an account' }).tap()
    await expect(page).toHaveURL(/sign-up/)
    await page.evaluate(() => history.back())
    await expect(page).toHaveURL(/sign-in/)
  })
})

test('without a connection, search says so instead of finding nothing', async ({ page, context }) => {
  const { text, composer } = await openChat(page, 'en')
  const search = page.getByRole('dialog', { name: 'Search conversations' })
  await composer.press('Control+k')
  await expect(search).toBeVisible()
  await context.setOffline(true)
  await search.getByRole('combobox').fill('apples')
  await expect(search.getByText(text('api.network'))).toBeVisible()
  await context.setOffline(false)
  await expect(search.getByText(text('searchResults.no_results_title'))).toBeVisible()
})

test('a summary that two windows edit loses neither text, also when it is deleted', async ({
  page,
  context,
}) => {
  const { uid } = await signedInPerson(page)
  const { workspaceId, conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 4 })
  const ask = { workspaceId, conversationId, folderId: null, askFrom: 'AUTO', trackingId: 'compact' }
  await apiOf(page).createMessageAskingAI({ ...ask, content: 'demo:compact' })
  const field = (window: Page) => window.getByRole('textbox', { name: 'Summary of older messages' })
  const press = (window: Page, name: string) => window.getByRole('button', { name, exact: true }).click()
  const open = async (window: Page) => {
    await window.goto(`/en/chat/${conversationId}`)
    await press(window, 'Context compacted')
  }
  const other = await context.newPage()
  await open(page)
  await press(page, 'Edit summary')
  await field(page).fill('From one window')
  await open(other)
  await press(other, 'Cancel')
  await expect(field(page)).toHaveValue('From one window')
  await press(other, 'Edit summary')
  await field(other).fill('From the other')
  await press(other, 'Save changes')
  await expect(page.getByRole('alert')).toContainText('From the other')
  await open(page)
  await expect(field(page)).toHaveValue('From the other')
  await expect(page.getByRole('alert')).toContainText('From one window')

  await field(page).fill('Half a sentence')
  const { messages } = await apiOf(page).getMessages(workspaceId, conversationId, { limit: 30 })
  await apiOf(page).deleteMessage(messages[0]!.id)
  await expect(page.getByRole('button', { name: 'Save changes' })).toBeDisabled()
  await expect(field(page)).toHaveValue('Half a sentence')
})
