import { browserPath } from '../scripts/browserPath.js'
import {
  addColleague,
  apiOf,
  dictateAnswer,
  fillWorkspace,
  playMishap,
  signedInPerson,
  signInQuietly,
} from './localService'
import { seriousFaults } from './seriousFaults'
import { chromium, expect, test } from './test'
import { openNewChat, PICTURE } from './writing'

const RICH_ANSWER = [
  '## A **rich** answer with [a link](https://example.com)',
  '- [x] Done\n- [ ] Open',
  `${'| Column '.repeat(20)}|\n${'|---'.repeat(20)}|\n${'| 1 '.repeat(20)}|`,
  `$$${'a^2 + '.repeat(60)}b$$`,
  '> Quoted, with `code` and $x^2$.',
  '```js\nconst a = 1\n```',
  '```mermaid\ngraph LR\nA --> B\n```',
].join('\n\n')

for (const { locale, colorScheme } of [
  { locale: 'fa', colorScheme: 'dark' },
  { locale: 'en', colorScheme: 'light' },
] as const) {
  test(`sign-in, chat and search can be used by everybody (${locale}, ${colorScheme})`, async ({ page }) => {
    test.slow()
    await page.emulateMedia({ colorScheme, reducedMotion: 'reduce' })
    await page.goto(`/${locale}/auth/sign-in`)
    await expect(page.locator('input[type="email"]')).toBeVisible()
    expect.soft(await seriousFaults(page)).toEqual([])

    const person = await signedInPerson(page)
    const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 3, messages: 4 })
    await dictateAnswer(person, conversationId, RICH_ANSWER)
    await page.goto(`/${locale}/chat/${conversationId}`)
    await expect(page.locator('[data-message-id]').last()).toBeVisible()
    await expect(page.locator('[data-conversation-id]').first()).toBeVisible()
    await expect(page.locator('.composer-text')).toBeVisible()
    await expect(page.getByRole('main').getByRole('heading', { level: 1 })).toBeVisible()
    await expect(page.getByRole('checkbox', { name: 'Done' })).toBeChecked()
    await expect(page.locator('.answer-diagram svg')).toBeVisible({ timeout: 20_000 })
    for (const wide of await page.locator('.answer-table, .answer-formula-block').all()) {
      await expect(wide).toHaveAttribute('tabindex', '0')
    }
    expect.soft(await seriousFaults(page)).toEqual([])

    await page.keyboard.press('Control+KeyK')
    await page
      .getByRole('dialog')
      .getByRole('combobox')
      .or(page.getByRole('dialog').getByRole('searchbox'))
      .first()
      .fill('Conversation')
    await expect(page.getByRole('dialog').getByText('Conversation 1').first()).toBeVisible()
    expect.soft(await seriousFaults(page)).toEqual([])
  })
}

test('answers, others’ messages and choices are announced in a region that was there before', async ({
  browser,
  page,
}) => {
  const person = await signedInPerson(page)
  const colleague = await addColleague(person)
  await page.goto('/en/chat')
  await expect(page.locator('.composer-text')).toBeFocused()
  // Screen readers skip a region that is created together with its text.
  const region = (await page.locator('[role="status"].sr-only[aria-atomic="false"]').elementHandle())!
  const isAnnounced = (text: string) =>
    expect.poll(() => region.textContent(), { intervals: [100] }).toContain(text)

  await page.keyboard.type('demo:hang')
  await page.keyboard.press('Enter')
  await isAnnounced('Auto Balanced is answering')
  await page.getByRole('button', { name: 'Stop the answer' }).press('Enter')
  await isAnnounced('The answer was stopped')
  await page.keyboard.type('And now?')
  await page.keyboard.press('Enter')
  await isAnnounced('Auto Balanced has answered')
  const pencil = page.getByRole('button', { name: 'Edit message' }).last()
  await pencil.press('Enter')
  await isAnnounced('Edit message')
  // The pencil also leads back to the correction.
  await pencil.press('Enter')
  await expect(page.locator('.composer-text')).toBeFocused()
  const refuse = { status: 422, code: 'MESSAGE_TOO_LONG' }
  await playMishap({ operation: 'regenerateMessage', email: person.email, refuse })
  await page.keyboard.type(' Or later?')
  await page.keyboard.press('Enter')
  // The old answer, which is back, isn't announced as a new one.
  await expect
    .poll(() => region.textContent(), { intervals: [100] })
    .toMatch(/Auto Balanced is answering\s*Edit message/)
  await page.keyboard.press('Escape')
  await page.keyboard.type('demo:error')
  await page.keyboard.press('Enter')
  await isAnnounced('This answer couldn’t be finished')

  const elsewhere = await (await browser.newContext()).newPage()
  await signInQuietly(elsewhere, colleague)
  const conversationId = page.url().split('/').at(-1)!
  const trackingId = crypto.randomUUID()
  await apiOf(elsewhere).createMessage({ conversationId, content: 'Good question', trackingId })
  await isAnnounced('New message from Omid')

  await page.getByRole('button', { name: /^Choose a model/ }).press('Enter')
  await expect(page.getByPlaceholder('Search models')).toBeFocused()
  await page.keyboard.type('cedar')
  await isAnnounced('Enter chooses Cedar Pro')
  await page.keyboard.press('Enter')
  await isAnnounced('Cedar Pro selected')
})

test('a new folder, a new name and a deletion are announced', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  await fillWorkspace({ uid, conversations: 2, messages: 2 })
  await page.goto('/en/chat')
  // The first visit draws the list anew once its workspace is known.
  await expect(page.getByRole('button', { name: 'Conversation options: Conversation 2' })).toBeAttached()
  const press = (name: string) => page.getByRole('button', { name }).press('Enter')
  const choose = async (item: string, conversation: string) => {
    await press(`Conversation options: ${conversation}`)
    await page.getByRole('menuitem', { name: item, exact: true }).press('Enter')
  }
  const isAnnounced = (text: string) =>
    expect(page.locator('[role="status"].sr-only[aria-atomic="false"]')).toContainText(text)

  await press('Folders')
  await press('New folder')
  await page.getByRole('textbox', { name: 'Name' }).fill('Recipes')
  await page.keyboard.press('Enter')
  await isAnnounced('Folder created')
  await choose('Rename', 'Conversation 2')
  await page.getByRole('textbox', { name: 'Rename' }).fill('Soup')
  await page.keyboard.press('Enter')
  await isAnnounced('Conversation renamed')
  await choose('Delete', 'Soup')
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).press('Enter')
  await isAnnounced('Conversation deleted')
})

test('a contrast theme shows the focus, the icons and the edge of a drawer', async ({ page }) => {
  await signedInPerson(page)
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'light' })
  await page.goto('/en/chat')
  await expect(page.locator('.composer-text')).toBeFocused()
  const search = page.getByRole('button', { name: 'Search conversations' })
  await search.focus()
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Tab')
  await expect(search).toBeFocused()
  await expect(search).toHaveCSS('outline-style', 'solid')
  await expect(search.locator('[class*="icon-["]')).toHaveCSS('background-color', 'rgb(0, 0, 0)')
  await page.setViewportSize({ width: 390, height: 700 })
  await page.goto('/en/chat#settings')
  await expect(page.getByRole('dialog')).toHaveCSS('border-top', '1px solid rgb(0, 0, 0)')
})

test('notices are read in lines when the browser has a larger font size', async ({ baseURL }) => {
  const browser = await chromium.launch({
    executablePath: browserPath(),
    args: ['--blink-settings=defaultFontSize=24'],
  })
  const page = await browser.newPage({ baseURL, viewport: { width: 853, height: 425 } })
  await openNewChat(page)
  await page
    .locator('input[type=file]')
    .setInputFiles({ ...PICTURE, name: 'plan.txt', mimeType: 'text/plain' })
  const notice = page.locator('[data-sonner-toast]', { hasText: 'Not added' })
  await expect(notice).toBeVisible()
  expect((await notice.boundingBox())!.width).toBeGreaterThan(300)
  await browser.close()
})
