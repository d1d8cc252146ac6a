import { callsOf } from './doubles'
import { putFinger } from './finger'
import { apiOf, fillWorkspace, holdBack, openConnected, signedInPerson } from './localService'
import { WITH_MOTION } from './motion'
import { button, devices, expect, type Page, test } from './test'

const drawer = (page: Page) => page.locator('.main-sidebar')
const isOpen = /is-drawer-open/

async function openChat(page: Page, locale: string) {
  const person = await signedInPerson(page)
  await fillWorkspace({ uid: person.uid, conversations: 30, messages: 2 })
  await page.goto(`/${locale}/chat`)
  await expect(page.locator('[data-conversation-id]').first()).toBeVisible()
}

test.describe('on a phone', () => {
  const { viewport, hasTouch, isMobile, userAgent } = devices['Pixel 7']
  test.use({ viewport, hasTouch, isMobile, userAgent })

  /** On the first visit the list arrives too late to open the drawer. */
  async function openList(page: Page, locale: string) {
    await openChat(page, locale)
    await expect(drawer(page)).not.toHaveClass(isOpen)
    await page.reload()
    await expect(drawer(page)).toHaveClass(isOpen)
  }

  for (const { locale, toOpen } of [
    { locale: 'fa', toOpen: -1 },
    { locale: 'en', toOpen: 1 },
  ]) {
    test(`a finger draws the drawer in and out (${locale})`, async ({ page }) => {
      await openList(page, locale)

      const inList = await putFinger(page, page.locator('[data-conversation-id]').nth(2))
      await inList.move(toOpen * -6, -200)
      await inList.lift()
      await expect(drawer(page)).toHaveClass(isOpen)

      const closing = await putFinger(page, drawer(page))
      await closing.move(toOpen * -200, 0)
      await closing.lift()
      await expect(drawer(page)).not.toHaveClass(isOpen)
      await expect(page.locator('.composer-text')).toBeInViewport()

      // A line of a growing answer may vanish below the finger.
      await page.evaluate(() => {
        document.body.insertAdjacentHTML('beforeend', '<p id="line" style="position: fixed; inset: 40% 0">')
      })
      // The end of a touch isn't always reported.
      await page.locator('#line').dispatchEvent('touchstart', { touches: [{ identifier: 9 }] })
      const opening = await putFinger(page, page.locator('#line'))
      await page.locator('#line').evaluate((line) => line.remove())
      await opening.move(toOpen * 150, 0)
      const { x, width } = (await drawer(page).boundingBox())!
      const seen = toOpen > 0 ? x + width : viewport.width - x
      expect(Math.abs(seen - 150)).toBeLessThan(12)
      await opening.move(toOpen * 80, 0)
      await opening.lift()
      await expect(drawer(page)).toHaveClass(isOpen)

      // As when a conversation that was tapped before arrives.
      const late = await putFinger(page, page.locator('[data-conversation-id]').nth(5))
      await late.move(toOpen * -100, 0)
      await page.keyboard.press('Escape')
      await late.move(toOpen * 50, 0)
      await late.lift()
      await expect(drawer(page)).not.toHaveClass(isOpen)
    })
  }

  test('a conversation’s address shows the conversation, and an empty list hides nothing', async ({
    page,
  }) => {
    const { uid } = await signedInPerson(page)
    await page.goto('/en/chat')
    await expect(page.getByText('No conversations yet')).toBeAttached()
    await expect(drawer(page)).not.toHaveClass(isOpen)
    const { workspaceId, conversationId } = await fillWorkspace({ uid, conversations: 3, messages: 2 })
    await page.goto(`/en/chat/${conversationId}`)
    await expect(page.locator('[data-conversation-id]').first()).toBeAttached()
    await expect(drawer(page)).not.toHaveClass(isOpen)
    await openConnected(page, '/en/chat')
    await expect(drawer(page)).toHaveClass(isOpen)

    const ask = { workspaceId, conversationId, folderId: null, askFrom: 'AUTO', trackingId: 'first' }
    await apiOf(page).createMessageAskingAI({ ...ask, content: 'Hello' })
    await page.getByRole('button', { name: /has answered/ }).tap()
    await expect(page).toHaveURL(new RegExp(conversationId))
    await expect(drawer(page)).not.toHaveClass(isOpen)
  })

  test('a conversation can be left while it loads, and has its list of messages afterwards', async ({
    page,
  }) => {
    const { uid } = await signedInPerson(page)
    const { conversationId } = await fillWorkspace({ uid, conversations: 3, messages: 6 })
    const release = await holdBack(page, /\/messages\?/)
    await page.goto(`/en/chat/${conversationId}`)
    const newChat = drawer(page).getByRole('button', { name: 'New chat', includeHidden: true })
    const finger = await putFinger(page, page.locator('main'))
    await finger.move(200, 0)
    await expect(newChat).toBeInViewport({ timeout: 2000 })
    await finger.lift()
    await newChat.tap()
    await expect(page).toHaveURL(/chat$/)
    release()
    await expect(page.locator('.composer-text')).toBeVisible()

    await page.goBack()
    await button(page, 'Messages').tap()
    await expect(page.getByRole('dialog', { name: 'Messages' })).toBeInViewport()
  })

  test.describe('with motion', () => {
    test.use(WITH_MOTION)

    test('the sidebar and “Share” stand still while a page opens', async ({ page }) => {
      const { uid } = await signedInPerson(page)
      const { conversationId } = await fillWorkspace({ uid, conversations: 3, messages: 2 })
      await page.addInitScript(() => {
        const places: Record<string, number[]> = {
          '.main-sidebar': [],
          'main header [aria-label="Share"]': [],
        }
        Object.assign(window, { places })
        const look = () => {
          for (const [selector, seen] of Object.entries(places)) {
            const { right = 0 } = document.querySelector(selector)?.getBoundingClientRect() ?? {}
            if (right !== (seen.at(-1) ?? 0)) seen.push(right)
          }
          requestAnimationFrame(() => setTimeout(look))
        }
        look()
      })
      /** The places where the sidebar's and the button's edges have been since the page began. */
      const places = () =>
        page.evaluate(() => Object.values((window as unknown as { places: object }).places))

      await page.goto(`/en/chat/${conversationId}`)
      await expect(button(page, 'Messages')).toBeVisible()
      await expect(button(page, 'Share')).toBeVisible()
      await expect.poll(places).toEqual([[], [expect.any(Number)]])
      // The next visit knows whether there is a list to open.
      await expect(page.locator('[data-conversation-id]').first()).toBeAttached()
      await openConnected(page, '/en/chat')
      await expect.poll(places).toEqual([[320], []])

      await page.setViewportSize({ width: 1280, height: 800 })
      await drawer(page).getByRole('button', { name: 'Show or hide the sidebar' }).tap()
      await page.goto(`/en/chat/${conversationId}`)
      await expect(button(page, 'Share')).toBeVisible()
      await expect.poll(places).toEqual([[], [expect.any(Number)]])
    })
  })

  test('the form of a new folder shows its name field on a low screen', async ({ page }) => {
    await page.setViewportSize({ width: 360, height: 560 })
    await openList(page, 'en')
    await page.getByRole('button', { name: 'Folders' }).tap()
    await page.getByRole('button', { name: 'New folder' }).tap()
    await expect(page.getByLabel('Name', { exact: true })).toBeInViewport()
  })

  test('a tap on “Cancel” after the question has arrived deletes nothing', async ({ page }) => {
    await openList(page, 'en')
    await page.getByRole('button', { name: 'Conversation options' }).first().tap()
    const remove = page.getByRole('menuitem', { name: 'Delete' })
    await expect(remove).toBeVisible()
    const release = await holdBack(page, /assets\/.*\.js/)
    await remove.tap()
    const loading = page.getByRole('alertdialog', { name: 'Loading' })
    const { x, y, width, height } = (await button(loading, 'Cancel').boundingBox())!
    release()
    const question = page.getByRole('alertdialog').filter({ has: button(page, 'Delete') })
    await expect(question).toBeVisible()
    await page.touchscreen.tap(x + width / 2, y + height - 4)
    await button(question, 'Cancel').tap()
    await expect(question).toBeHidden()
  })
})

test('keys work in and out of a text field, once a press', async ({ page }) => {
  await openChat(page, 'en')
  const writing = page.locator('.composer-text')
  await writing.click()
  await page.keyboard.press('Control+KeyB')
  await expect(drawer(page)).toHaveClass(/open/)
  await writing.blur()
  await page.keyboard.press('Control+KeyB')
  await expect(drawer(page)).toHaveClass(/close/)
  await page.keyboard.press('Control+KeyB')

  const third = page.locator('[data-conversation-id]').nth(2)
  await writing.click()
  // The keys of conversations load after the page, with the toasts.
  await expect(page.getByRole('region', { name: 'Notices' })).toBeAttached()
  await page.keyboard.down('Control')
  await expect(third.locator('kbd')).toHaveText('3')
  await page.keyboard.press('Digit3')
  await page.keyboard.up('Control')
  await expect(page).toHaveURL(new RegExp(`${await third.getAttribute('data-conversation-id')}$`))
  await expect(third.locator('kbd')).toHaveCount(0)
  await page.keyboard.press('Control+Alt+ArrowDown')
  const fourth = page.locator('[data-conversation-id]').nth(3)
  await expect(page).toHaveURL(new RegExp(`${await fourth.getAttribute('data-conversation-id')}$`))
})

test('a conversation is open on its own page only, and so is a question about it', async ({ page }) => {
  await openChat(page, 'en')
  await page.goto('/en/releases')
  await page.getByRole('banner').getByRole('link', { name: 'Zorvan' }).click()
  const first = page.locator('[data-conversation-id]').first()
  const isFirst = new RegExp(`${await first.getAttribute('data-conversation-id')}$`)
  await first.getByRole('link').click()
  await expect(page).toHaveURL(isFirst)

  await page.keyboard.press('Control+Shift+Backspace')
  await expect(page.getByRole('alertdialog')).toBeVisible()
  await page.keyboard.press('Control+Alt+ArrowDown')
  await expect(page).not.toHaveURL(isFirst)
  await expect(page.getByRole('alertdialog')).toBeHidden()

  await page.goBack()
  await expect(page).toHaveURL(isFirst)
  await page.goBack()
  await page.goBack()
  await expect(page).toHaveURL(/\/releases$/)
  await page.keyboard.press('Control+Digit1')
  await expect(page).toHaveURL(isFirst)
})

test('the same key closes the sidebar and opens it again', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  await expect(page.locator('.composer-text')).toBeFocused()
  await drawer(page).getByRole('button', { name: 'Show or hide the sidebar' }).press('Enter')
  await expect(drawer(page)).toHaveClass(/close/)
  await expect(page.locator('header [data-sidebar-toggle]:focus')).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(drawer(page)).toHaveClass(/open/)
  await expect(drawer(page).locator('[data-sidebar-toggle]')).toBeFocused()

  await page.keyboard.press('Enter')
  await page.reload()
  await expect(page.locator('.composer-text')).toBeFocused()
  await expect(drawer(page)).toHaveClass(/close/)
})

test('search takes what is typed right after its key, and gives the place back', async ({ page }) => {
  await openChat(page, 'en')
  const writing = page.locator('.composer-text')
  await writing.click()
  await page.keyboard.press('Control+KeyK')
  await page.keyboard.type('Conversation 7')
  await expect(page.getByRole('combobox')).toHaveValue('Conversation 7')
  await expect(page.getByRole('option').first()).toContainText('Conversation 7')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await expect(writing).toBeFocused()
  await expect(writing).toHaveText('')

  // From the page itself, and on to a new chat.
  await writing.blur()
  await page.keyboard.press('Control+KeyK')
  await page.keyboard.type('ferry')
  await page.keyboard.press('Control+Shift+KeyO')
  await expect(page.getByRole('combobox')).toHaveCount(0)
  await page.keyboard.type('Where to?')
  await expect(writing).toHaveText('Where to?')
})

test('a dialog leaves the buttons of the desktop window alone', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat?as=desktop#settings')
  const settings = page.getByRole('dialog', { name: 'Settings' })
  await expect(settings).toBeVisible()
  await page.locator('#window-titlebar button').last().click()
  expect(await callsOf(page, 'minimize')).toHaveLength(1)
  await expect(settings).toBeVisible()
})
