import { setTimeout as pause } from 'node:timers/promises'
import { fillWorkspace, holdBack, signedInPerson } from './localService'
import { WITH_MOTION } from './motion'
import { button, expect, type Page, pressByEar, test } from './test'
import { bring, field, messages, openConversation, openNewChat, storedDrafts } from './writing'

/** What the composer would send, line by line. */
const written = (page: Page) =>
  field(page).evaluate((element) =>
    [...element.querySelectorAll('p')].map((line) => line.innerText.replace(/\n$/, '')).join('\n'),
  )

// In Firefox, a Vietnamese input method leaves the Enter that ends a word its own code.
for (const [locale, enterCode] of [
  ['fa', 229],
  ['en', 13],
] as const) {
  test(`Shift+Enter breaks the line, an input method keeps its Enter, and Enter sends (${locale})`, async ({
    page,
  }) => {
    await openNewChat(page, locale)
    await page.keyboard.type('one')
    await page.keyboard.press('Shift+Enter')
    const keyboard = await page.context().newCDPSession(page)
    await keyboard.send('Input.imeSetComposition', { text: '日本', selectionStart: 2, selectionEnd: 2 })
    await keyboard.send('Input.dispatchKeyEvent', {
      type: 'rawKeyDown',
      key: 'Enter',
      code: 'Enter',
      windowsVirtualKeyCode: enterCode,
    })
    await expect(messages(page)).toHaveCount(0)
    await keyboard.send('Input.insertText', { text: '日本' })
    expect(await written(page)).toBe('one\n日本')

    await page.keyboard.press('Enter')
    await expect(messages(page).first()).toContainText('one')
    await expect(messages(page).first()).toContainText('日本')
    await expect(field(page)).toHaveText('')
  })
}

test('what is typed or picked while the page still loads stays', async ({ page }) => {
  await signedInPerson(page)
  const letGo = await holdBack(page, '/workspaces')
  await page.goto('/en/chat')
  await expect(field(page)).toBeFocused()
  await page.keyboard.type('An early thought')
  const file = { name: 'early.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') }
  await page.locator('input[type=file]').setInputFiles(file)
  letGo()
  await expect(page.getByText(/owner/i)).toBeVisible()
  await expect(field(page)).toHaveText('An early thought')
  await expect(page.locator('[data-slot=attachment]')).toContainText('early.pdf')
  await page.reload()
  await expect(field(page)).toHaveText('An early thought')
})

test('pasted and dropped text keeps its lines and its indentation, whatever else comes with it', async ({
  page,
}) => {
  await openNewChat(page)
  const code = 'def area(r):\n    # half\n\n    return 3.14 * r\n'
  const texts = {
    'text/plain': code,
    'text/html': '<div><b>def</b> area(r):</div><div>&nbsp; # half</div>',
  }
  for (const way of ['paste', 'drop'] as const) {
    // Office programs add a picture of copied text.
    await bring(page, way, texts, way === 'paste' ? ['picture'] : [])
    expect((await written(page)).trim()).toBe(code.trim())
    await field(page).fill('')
  }
})

test('what was copied whole goes into the line', async ({ page }) => {
  await openNewChat(page)
  await page.keyboard.type('one')
  await page.keyboard.press('Control+A')
  await page.keyboard.press('Control+C')
  await page.keyboard.press('End')
  await page.keyboard.type(' and ')
  await page.keyboard.press('Control+V')
  expect(await written(page)).toBe('one and one')
})

test('writing goes on after lines that a phone keyboard has inserted', async ({ page }) => {
  await openNewChat(page)
  await page.keyboard.insertText('one\ntwo\nthree')
  await page.keyboard.insertText('!')
  expect(await written(page)).toBe('one\ntwo\nthree!')
})

test('20,000 pasted characters are there in a tenth of a second', async ({ page }) => {
  await openNewChat(page)
  const pasteOnce = async () => {
    await page.keyboard.press('Control+A')
    return field(page).evaluate(async (element) => {
      const clipboardData = new DataTransfer()
      clipboardData.setData('text/plain', 'A line of forty characters, more or less\n'.repeat(490))
      const start = performance.now()
      element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
      await new Promise(requestAnimationFrame)
      return performance.now() - start
    })
  }
  // The machine may be busy with something else for a moment.
  await expect.poll(pasteOnce).toBeLessThan(100)
  await expect(page.getByText('/ 20,480')).toBeVisible()
})

test('@ names the model that is asked, once', async ({ page }) => {
  await openNewChat(page)
  await page.keyboard.type('hello @alder')
  const options = page.getByRole('option')
  await expect(options).toHaveCount(3)
  await page.keyboard.press('ArrowDown')
  await expect(field(page)).toHaveAttribute(
    'aria-activedescendant',
    (await options.nth(1).getAttribute('id'))!,
  )
  await page.keyboard.press('Enter')
  const mention = field(page).locator('.mention')
  await expect(mention).toHaveText('Alder 4 Mini')

  await page.keyboard.type('and @')
  await expect(options).toHaveCount(0)
  // A copy of the whole would name a second one.
  await page.keyboard.press('Control+A')
  await page.keyboard.press('Control+C')
  await page.keyboard.press('End')
  await page.keyboard.press('Control+V')
  await expect(mention).toHaveCount(1)
  await page.keyboard.press('Control+A')
  await page.keyboard.press('Control+V')
  await expect(mention).toHaveCount(1)
  await page.keyboard.press('Enter')
  await expect(messages(page).last()).toContainText('Alder 4 Mini')
})

test('a model’s name of two words can be typed whole, also behind a Japanese word, but not inside “niñ@s”', async ({
  page,
}) => {
  await openNewChat(page)
  await page.keyboard.insertText('質問＠')
  await page.keyboard.type('cedar lite')
  await expect(page.getByRole('option')).toHaveCount(1)
  await page.keyboard.press('Enter')
  await expect(field(page).locator('.mention')).toHaveText('Cedar Lite')
  await page.keyboard.press('Control+A')
  await page.keyboard.type('@cedar is a tree')
  await expect(page.getByRole('listbox')).toHaveCount(0)
  await page.keyboard.press('Control+A')
  await page.keyboard.type('me@cedar')
  await expect(page.getByRole('listbox')).toHaveCount(0)
  await page.keyboard.press('Control+A')
  await page.keyboard.type('niñ@s')
  await page.keyboard.press('Enter')
  await expect(messages(page).first()).toContainText('niñ@s')
})

test('after picking a model or removing a file one writes on', async ({ page }) => {
  await openNewChat(page)
  await page.getByRole('button', { name: /^Choose a model/ }).click()
  await expect(page.getByRole('searchbox')).toBeFocused()
  await page.keyboard.type('alder')
  await page.keyboard.press('Enter')
  await expect(field(page)).toBeFocused()

  const file = { name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') }
  await page.locator('input[type=file]').setInputFiles([{ ...file, name: 'map.pdf' }, file])
  // The second click falls on the next file.
  await page.getByRole('button', { name: 'Remove map.pdf' }).dblclick({ delay: 90 })
  const removal = page.getByRole('button', { name: 'Remove plan.pdf' })
  await removal.focus()
  await removal.press('Enter')
  await expect(field(page)).toBeFocused()

  await page.keyboard.type('one')
  await button(page, 'Add files').click()
  await page.getByRole('menuitem', { name: /^Choose from/ }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
  // In Safari, letters and Backspace change the text that holds the caret, also behind a dialog.
  expect(await page.evaluate(() => getSelection()!.rangeCount)).toBe(0)
  await page.evaluate(() => {
    // As on a slow device.
    const block = () => {
      for (const end = performance.now() + 300; performance.now() < end; );
    }
    document.addEventListener('focusin', block, { once: true })
  })
  await page.keyboard.press('Escape')
  await expect(field(page)).toBeFocused()
  await page.keyboard.type(' two')
  await expect(field(page)).toHaveText('one two')
})

test.describe(() => {
  test.use(WITH_MOTION)

  test('what is typed while a panel fades out goes into the text', async ({ page }) => {
    await openNewChat(page)
    for (const [name, focused] of [
      ['Search conversations', page.getByRole('combobox')],
      [/^Choose a model/, page.getByRole('searchbox')],
      ['Add files', page.getByRole('menu')],
    ] as const) {
      await button(page, name).click()
      await expect(focused).toBeFocused()
      await page.keyboard.press('Escape')
      await page.keyboard.type(' and', { delay: 40 })
    }
    expect(await written(page)).toBe(' and and and')
  })
})

test('after a press beside the text one writes on in it, but not out of a form', async ({ page }) => {
  const { conversationId } = await openConversation(page)
  const answer = messages(page).last()
  await page.keyboard.type('one')
  for (const [target, text] of [
    [answer.getByRole('button', { name: 'Copy' }).first(), ' two'],
    [page.locator(`[data-conversation-id="${conversationId}"] a`), ' three'],
    [answer.locator('p').first(), ', four'],
  ] as const) {
    await target.click()
    await page.keyboard.type(text)
  }
  await page.getByRole('button', { name: 'Conversation options' }).first().click()
  await page.getByRole('menuitem', { name: 'Export' }).hover()
  await expect(page.getByRole('menuitem', { name: 'Markdown' })).toBeVisible()
  await page.keyboard.press('Escape')
  await button(page, 'Brain').click()
  await page.getByRole('dialog').press('Escape')
  await page.keyboard.type(' five')
  await button(page, 'Share').click()
  await button(page, 'Close').click()
  await page.keyboard.type(' six')
  await button(page, 'Show or hide the sidebar').click()
  await page.keyboard.type(' seven')
  await button(page, 'Show or hide the sidebar').last().click()
  await page.keyboard.type(' eight')
  await page.getByRole('button', { name: 'Conversation options' }).first().click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  // It has the focus already.
  await expect(button(page, 'Cancel')).toBeFocused()
  await button(page, 'Cancel').click()
  await expect(field(page)).toBeFocused()
  await page.keyboard.type(' nine')
  expect(await written(page)).toBe('one two three, four five six seven eight nine')

  await button(page, 'Folders').click()
  await button(page, 'New folder').click()
  await page.getByRole('radio').nth(1).click()
  await page.keyboard.type('Salary talks')
  await expect(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Salary talks')

  // A space or Enter doesn't close the panel again before its code is there.
  const releasePanel = await holdBack(page, /assets\/.*\.js/)
  await page.getByRole('button', { name: /^Choose a model/ }).click()
  await page.keyboard.type(' elm chat')
  await page.keyboard.press('Enter')
  releasePanel()
  await expect(page.getByRole('searchbox', { name: 'Search models' })).toBeFocused()
  await page.keyboard.press('Escape')

  await button(page, 'Brains').click()
  await expect(button(page, 'Create a Brain')).toBeVisible()
  const release = await holdBack(page, /assets\/.*\.js/)
  await button(page, 'Create a Brain').click()
  await page.keyboard.type('Garden')
  release()
  await expect(page.getByRole('dialog').getByLabel('Name')).toBeFocused()
  await expect(page.locator('.composer-text')).toHaveText('one two three, four five six seven eight nine')
})

test('what “Copy” under an answer has copied can be pasted into the text at once', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openConversation(page)
  await page.keyboard.type('Why? ')
  await messages(page).last().getByRole('button', { name: 'Copy' }).first().click()
  // No person is quicker than the clipboard.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toContain('Message 2.')
  await page.keyboard.press('Control+V')
  await expect(field(page)).toContainText('Why? Message 2.')
})

test.describe('on a Mac', () => {
  test.use({ userAgent: 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Chrome/140.0' })

  test('a character written with Option after a press on a button goes into the text', async ({ page }) => {
    await openConversation(page)
    await messages(page).last().getByRole('button', { name: 'Copy' }).first().click()
    await page.keyboard.down('Alt')
    const keyboard = await page.context().newCDPSession(page)
    await keyboard.send('Input.dispatchKeyEvent', { type: 'keyDown', modifiers: 1, key: '€', text: '€' })
    await expect(field(page)).toHaveText('€')
  })
})

test('on a slow line, a picker is open once “Loading” has gone', async ({ page }) => {
  await openConversation(page)
  await page.route(/assets\/.*\.js/, async (route) => {
    await pause(400)
    await route.continue()
  })
  await page.getByRole('button', { name: /^Choose a model/ }).click()
  const loading = page.getByRole('alertdialog', { name: 'Loading' })
  await expect(loading).toBeVisible()
  await expect(loading).toBeHidden()
  await page.keyboard.type('elm')
  await expect(page.getByRole('searchbox', { name: 'Search models' })).toHaveValue('elm')
})

test('what loads too slowly can be given up, and doesn’t open later', async ({ page }) => {
  await openConversation(page)
  const shares: string[] = []
  page.on('request', (request) => /\/share$/.test(request.url()) && shares.push(request.url()))
  const release = await holdBack(page, /assets\/.*\.js/)
  const loading = page.getByRole('alertdialog', { name: 'Loading' })
  // Right after the start, too.
  await page.getByRole('region', { name: 'Profile' }).getByRole('button').click()
  await button(loading, 'Cancel').click()
  await field(page).fill('never')
  const share = page.getByRole('button', { name: 'Share', exact: true })
  await share.click()
  await expect(button(loading, 'Cancel')).toBeVisible()
  // A press beside it closes it.
  const { x, y } = (await field(page).boundingBox())!
  await page.mouse.click(x + 9, y + 9)
  await expect(loading).toBeHidden()
  await page.keyboard.type(' mind')
  const loaded = page.waitForResponse(/assets\/.*\.js/)
  release()
  await loaded
  await page.keyboard.type(', I write')
  await expect(field(page)).toHaveText('never mind, I write')
  expect(shares).toEqual([])

  await share.click()
  await expect(page.getByRole('button', { name: 'Copy link' })).toBeFocused()
  expect(shares).toHaveLength(1)
  await page.keyboard.press('Escape')
  // Enter would make another public link.
  await expect(field(page)).toBeFocused()
})

test('screen readers stay on what they press, also after a mouse, and go on beside what has gone', async ({
  page,
}) => {
  await openConversation(page)
  await messages(page).last().click()
  const folders = button(page, 'Folders')
  await folders.focus()
  for (const isOpen of [true, false]) {
    await page.keyboard.press('Space')
    await expect(folders).toHaveAttribute('aria-expanded', String(isOpen))
  }
  await pressByEar(button(page, 'Brain'))
  await page.getByRole('dialog').press('Escape')
  await expect(button(page, 'Brain')).toBeFocused()
  await pressByEar(button(page, 'Brain'))
  await pressByEar(button(page, 'Create a Brain'))
  await page.getByLabel('Name').pressSequentially('Garden')
  await pressByEar(button(page, 'Create Brain'))
  await expect(button(page, 'Brains: Garden')).toBeFocused()

  await pressByEar(button(page, 'Edit message').first())
  await pressByEar(button(page, 'Cancel'))
  await expect(field(page)).toBeFocused()

  await pressByEar(button(page, 'Folders'))
  await pressByEar(button(page, 'New folder'))
  await pressByEar(page.getByRole('radio', { name: 'Green' }))
  await expect(page.getByRole('radio', { name: 'Green' })).toBeFocused()
  await page.getByRole('textbox', { name: 'Name' }).fill('Recipes')
  await pressByEar(button(page, 'Create'))
  await messages(page).last().click()
  await pressByEar(button(page, 'Recipes'))
  await expect(button(page, /^Back.*Recipes/)).toBeFocused()
  await pressByEar(button(page, /^Back.*Recipes/))
  await expect(button(page, 'Recipes')).toBeFocused()

  await page.goto('/en/laboratory/council')
  await pressByEar(button(page, 'Get started'))
  await pressByEar(page.getByRole('switch', { name: 'Web search' }))
  await expect(page.getByRole('switch', { name: 'Web search' })).toBeFocused()
})

test('a tab that is only closed leaves alone what another one has written since', async ({ page }) => {
  const stored = () => storedDrafts(page)
  const { uid } = await openNewChat(page)
  const { conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
  await page.goto(`/en/chat/${conversationId}`)
  await field(page).fill('from the first')
  await expect.poll(stored).toContain('from the first')
  const other = await page.context().newPage()
  await other.goto(`/en/chat/${conversationId}`)
  await field(other).fill('from the second')
  await expect.poll(stored).toContain('from the second')
  await page.reload()
  await expect(field(page)).toHaveText('from the second')
})
