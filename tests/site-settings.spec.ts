import { callsOf } from './doubles'
import { dictateAnswer, fillWorkspace, signedInPerson } from './localService'
import { button, expect, test } from './test'
import { ask } from './writing'

test.beforeEach(async ({ page }) => {
  await signedInPerson(page)
})

test('the knowledge tab drops an unknown article, and Back and Escape go one step at a time', async ({
  page,
}) => {
  await page.goto('/en/chat#settings/knowledge/nothing')
  const search = page.getByRole('textbox', { name: 'Search the knowledge base' })
  await expect(search).toBeVisible()
  await expect(page).toHaveURL(/#settings\/knowledge$/)

  await page.getByRole('button', { name: /Context compacted/ }).click()
  await expect(page.getByRole('heading', { name: 'The short answer' })).toBeVisible()
  await page.goBack()
  await search.fill('window')
  await search.press('Escape')
  await expect(search).toHaveValue('')
  await expect(page).toHaveURL(/#settings\/knowledge$/)
  await search.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('Back never opens again what was closed', async ({ page }) => {
  await page.goto('/en/models')
  await page.getByRole('link', { name: 'Zorvan' }).first().click()
  await expect(page).toHaveURL(/\/chat$/)
  const settings = page.getByRole('dialog')
  const article = page.getByRole('heading', { name: 'The short answer' })
  async function openArticle() {
    await page.keyboard.press('Control+Comma')
    await settings.getByRole('button', { name: 'Knowledge base' }).click()
    await settings.getByRole('button', { name: /Context compacted/ }).click()
    await expect(article).toBeVisible()
  }
  await openArticle()
  await settings.getByRole('button', { name: 'Close' }).click()
  await expect(settings).toBeHidden()
  await openArticle()
  await settings.getByRole('button', { name: 'Knowledge base' }).last().click()
  await expect(article).toBeHidden()
  await page.goBack()
  await expect(settings).toBeHidden()
  await page.goBack()
  await expect(page).toHaveURL(/\/models$/)
})

test.describe('on a Mac', () => {
  test.use({ userAgent: 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Chrome/140.0' })

  test('the applications tab begins with macOS and leads to the download page', async ({ page }) => {
    await page.goto('/en/chat#settings/applications')
    const headings = page.getByRole('dialog').getByRole('heading', { level: 3 })
    await expect(headings).toContainText(['macOS', 'Windows', 'Linux', 'Mobile'])
    await page.getByRole('link', { name: 'Open the download page' }).click()
    await expect(page.getByRole('link', { name: 'Download for macOS, Apple Silicon' })).toBeVisible()
  })
})

test('in the phone app, About copies the version, opens links outside and leads to the releases', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/en/chat?as=phone#settings/about')
  await page.getByRole('button', { name: 'Copy the version' }).click()
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('Zorvan 1.0.14 (Android)')
  await page.getByRole('link', { name: 'Terms of service' }).click()
  await expect
    .poll(() => page.evaluate(() => window.shellCalls))
    .toContainEqual(['browser.open', expect.stringMatching(/\/tos$/)])
  await page.getByRole('button', { name: 'What’s new' }).click()
  await expect(page.getByRole('img', { name: 'android, ios', exact: true })).toBeAttached()
})

test('on an iPhone’s home screen, where nothing can be downloaded, files are shared', async ({ page }) => {
  const downloads: unknown[] = []
  page.on('download', (download) => downloads.push(download))
  await page.goto('/en/chat?as=installed')
  await ask(page, 'demo:file')
  const share = page.getByRole('listitem').getByRole('button', { name: 'Share', exact: true })
  await button(page, 'Download').click()
  await share.click()
  await expect(share).toBeHidden()
  await button(page, 'Export').click()
  await page.getByRole('menuitem', { name: 'Markdown' }).click()
  await share.click()
  const shared = [[expect.stringMatching(/\.csv$/)], [expect.stringMatching(/\.md$/)]]
  await expect.poll(() => callsOf(page, 'share')).toEqual(shared)
  expect(downloads).toEqual([])
})

for (const [shell, call] of Object.entries({ android: 'browser.open', desktop: 'openExternal' })) {
  test(`links in answers leave the ${shell} app for the browser`, async ({ page }) => {
    const person = await signedInPerson(page)
    const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
    await dictateAnswer(person, conversationId, 'See [the timetable](https://trains.example/today).')
    await page.goto(`/en/chat/${conversationId}?as=${shell}`)
    await page.getByRole('link', { name: 'the timetable', exact: true }).click()
    expect(await callsOf(page, call)).toEqual([['https://trains.example/today']])
    expect(page.context().pages()).toHaveLength(1)
  })
}
