import { playMishap, signedInPerson } from './localService'
import { button, expect, type Page, test } from './test'

const editorOf = (page: Page) => page.getByRole('main').getByRole('textbox')
const sentOf = (page: Page) => page.getByRole('log', { name: 'Sent messages' })

async function openBench(page: Page, label: string) {
  const link = page.getByRole('navigation').getByRole('link', { name: label, exact: true })
  await link.click()
  await expect(link).toHaveAttribute('data-active', 'true')
}

async function mention(page: Page) {
  await page.keyboard.type('@')
  await expect(page.getByRole('option').first()).toBeVisible()
  await page.keyboard.press('Enter')
}

function paste(page: Page, html: string) {
  return editorOf(page).evaluate((editor, markup) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', markup)
    editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  }, html)
}

test('the composer benches send, queue and show notices without an account', async ({ page }) => {
  const editor = editorOf(page)
  await page.goto('/en/playground/composer')
  await editor.fill('Hello')
  await editor.press('Enter')
  await expect(sentOf(page)).toContainText('Hello')
  await expect(page.getByRole('region', { name: 'Events' })).toContainText('send (0 mention, 0 files)')

  await openBench(page, 'Composer queue')
  await page.getByLabel('hold streaming').check()
  for (const text of ['first', 'second', 'third']) {
    await editor.fill(text)
    await editor.press('Enter')
  }
  await button(page, 'Edit: 2').click()
  await expect(editor.locator('p')).toHaveText(['third'])
  await page.getByLabel('hold streaming').uncheck()
  await expect(sentOf(page).getByRole('article')).toHaveText([/^first/, /^second/])

  await openBench(page, 'Composer notice')
  const modelCase = page.getByRole('region', { name: 'Model not allowed in workspace' })
  await modelCase.getByRole('textbox').fill('Hi ')
  await expect(modelCase.getByRole('button', { name: 'Send' })).toBeDisabled()
  await mention(page)
  await expect(modelCase.getByRole('button', { name: 'Send' })).toBeEnabled()
})

test('the rich input takes many mentions and safe links, the plain one a single mention', async ({
  page,
}) => {
  const editor = editorOf(page)
  const sent = sentOf(page)
  await page.goto('/en/playground/chat-input')
  await editor.pressSequentially('**bold** ')
  await mention(page)
  await mention(page)
  await paste(page, '<a href="https://example.com">web</a> <a href="ftp://example.com">ftp</a>')
  await expect(editor.locator('a')).toHaveCount(2)
  await editor.press('Enter')
  await expect(sent.locator('strong')).toHaveText('bold')
  await expect(sent.locator('.mention')).toHaveCount(2)
  await expect(sent.getByRole('link')).toHaveText(['web'])

  await openBench(page, 'Plain chat input')
  await button(page, 'Load sample draft').click()
  await editor.press('End')
  await paste(page, '<span data-type="mention" data-id="second" data-label="Second"></span> refused')
  await editor.pressSequentially('**bold** @')
  await editor.press('Enter')
  await expect(sent).toContainText('@Mina Rahimi picking this back up — **bold** @')
  await expect(page.getByText('draft: empty')).toBeVisible()
})

test('the model benches follow a pick and an effort', async ({ page }) => {
  await page.goto('/en/playground/model-selector')
  await button(page, /^Choose/).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Auto Eco' }).click()
  await expect(page.getByText('Current selection:')).toContainText('Auto Eco')

  await openBench(page, 'Model specs')
  await expect(page.getByRole('region', { name: 'legacy-pro' })).toContainText('Deprecated')
  await expect(page.getByRole('region', { name: 'broken' })).toContainText('no evaluation zone')

  await openBench(page, 'Reasoning')
  await button(page, /: High$/).click()
  await page.getByRole('slider').press('End')
  await expect(page.locator('main output').first()).toHaveText('max')
})

test('research setups share their picks, in both frames and from both sources', async ({ page }) => {
  const { email } = await signedInPerson(page)
  const trigger = page.getByRole('region', { name: 'Research setup' }).getByRole('button').first()
  const panel = page.locator('[data-setup-panel]')
  await page.goto('/en/playground/research-setup?keep=1')
  await trigger.click()
  await button(page, 'GPT-5 Mini').click()
  await expect(page.getByLabel('Search models')).toBeFocused()
  await page.keyboard.type('o3')
  await button(page, /^o3/).click()
  await button(page, /^Kimi K2/).click()
  await expect(panel).toContainText(
    'Search with o3, 3 queries across 2 rounds, then write the report with Kimi K2.',
  )

  const historyLength = await page.evaluate(() => history.length)
  await page.keyboard.press('4')
  await expect(page).toHaveURL(/\?keep=1&v=assign$/)
  expect(await page.evaluate(() => history.length)).toBe(historyLength)
  await trigger.click()
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Shift+Enter')
  await expect(trigger).toContainText('2×3 · Llama 4 Scout')

  await button(page, 'Phone').press('Enter')
  await expect(panel).toBeHidden()
  await page.keyboard.press('5')
  await expect(trigger).toContainText('Custom run')
  await trigger.click()
  await page
    .locator('[data-setup-frame] > [data-setup-panel]')
    .getByRole('button', { name: /^Deep dive/ })
    .click()
  await expect(button(page, '3 rounds')).toHaveAttribute('aria-pressed', 'true')
  await page.keyboard.press('Escape')
  await expect(trigger).toBeFocused()
  await expect(trigger).toContainText('Deep dive')

  const warning = page.getByText('The live research config did not load')
  await playMishap({
    email,
    operation: 'getAgenticResearchConfig',
    refuse: { status: 403, code: 'FORBIDDEN' },
  })
  await button(page, 'Live').click()
  await expect(warning).toBeVisible()
  await button(page, 'Sandbox').click()
  await expect(warning).toBeHidden()
  await button(page, 'Live').click()
  await expect(trigger).toContainText('Alder')
})

test('the toast bench keeps its toasts to itself, and takes them along', async ({ page }) => {
  const toasts = page.locator('[data-sonner-toast]')
  await page.goto('/en/playground/toasts')
  await button(page, 'Fire every recipe').click()
  await expect(toasts).toHaveCount(9)
  await expect(page.locator('.bench-toaster [data-sonner-toast][data-visible="true"]')).toHaveCount(6)

  await page.evaluate(() => scrollTo(0, 300))
  await openBench(page, 'Handoff status')
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(0)
  await button(page, 'Long').click()
  await expect(page.getByText('This link is incomplete.')).toHaveCount(6)

  await openBench(page, 'Toasts')
  await button(page, 'Compare every action size').click()
  await expect(toasts).toHaveText([/before/, /sm \(32px\)/, /— 28px/, /shipped/])
})

test('drawers, images, dialogs and the map open on fixtures', async ({ page }) => {
  const dialog = page.getByRole('dialog')
  await signedInPerson(page)
  await page.goto('/en/playground')
  await button(page, 'Open settings menu').click()
  await button(page, /^Edit profile/).click()
  await button(page, 'Back').click()
  await button(page, 'Close').click()
  await expect(dialog).toBeHidden()

  await openBench(page, 'Focusable image')
  await button(page, /missing\.png/).click()
  await expect(dialog).toContainText('unreachable URL')
  await page.keyboard.press('Escape')

  await openBench(page, 'Laboratory dialog')
  await button(page, 'Open the wall').click()
  await expect(dialog.locator('[data-exhibit]')).toHaveCount(4)
  await expect(page).toHaveURL(/lab-dialog$/)
  await page.keyboard.press('Escape')

  await openBench(page, 'Brain dialog')
  await button(page, 'Open edit dialog').click()
  await expect(dialog.getByLabel('Name')).toHaveValue('Product knowledge')
  await page.keyboard.press('Escape')
  await button(page, 'Open create dialog').click()
  await dialog.getByLabel('Name').fill('Recipes')
  await dialog.getByRole('button', { name: 'Create Brain' }).click()
  await expect(page.getByText('created: Recipes')).toBeVisible()

  await openBench(page, 'Brain graph')
  await button(page, 'Constellation').click()
  await expect(page).toHaveURL(/v=constellation$/)
  await expect(page.locator('main canvas').first()).toBeVisible()

  await page.goto('/en/playground/share-dialog')
  await button(page, 'Open share dialog').click()
  await expect(dialog.getByRole('button', { name: 'Try again' })).toBeVisible()
})
