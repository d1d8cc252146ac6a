import { apiOf, dictateAnswer, fillWorkspace, signedInPerson } from './localService'
import { expect, type Locator, test } from './test'

/** The visible characters of an element from left to right, line by line. */
const shownIn = (element: Locator) =>
  element.evaluate((root) => {
    const characters: { character: string; line: number; left: number }[] = []
    const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
    const range = document.createRange()
    const box = root.getBoundingClientRect()
    while (texts.nextNode()) {
      const text = texts.currentNode as Text
      for (let at = 0; at < text.length; at++) {
        range.setStart(text, at)
        range.setEnd(text, at + 1)
        const { left, top, bottom } = range.getBoundingClientRect()
        if (left < box.left - 1 || left > box.right || (top + bottom) / 2 > box.bottom) continue
        characters.push({ character: text.data[at]!, line: Math.round(top / 12), left })
      }
    }
    return characters
      .sort((a, b) => a.line - b.line || a.left - b.left)
      .map(({ character }) => character)
      .join('')
  })

test('numbers, sums and Latin phrases read the same in the composer, the message and the answer', async ({
  page,
}) => {
  const text = 'React چیست؟ 6037 9911 2233، پاسخ 1/2 = 2/4 و Mac (16 GB) با C++'
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
  const code = '```js\n{"نام": 30} // سلام **دنیا**\n```'
  await dictateAnswer(person, conversationId, `${text}\n\n- How are you?\n- ${text}\n- ممنون!\n\n${code}`)
  await page.goto(`/fa/chat/${conversationId}`)
  const items = page.locator('.chat-markdown li')
  await expect(items).toHaveCount(3)
  expect(await shownIn(items.first())).toBe('How are you?')
  const ends = await items.evaluateAll((all) => all.map((item) => item.getBoundingClientRect().right))
  expect(new Set(ends).size).toBe(1)
  expect(await shownIn(page.locator('[data-line]'))).toBe('{"مان": 30} // **ایند** مالس')

  const composer = page.locator('.composer-text')
  await composer.pressSequentially(text)
  const places = [composer, page.locator('.chat-markdown p', { hasText: 'React' }), items.nth(1)]
  for (const place of places) await expectInOrder(place)
  await composer.press('Enter')
  const message = page.locator('.message-own', { hasText: 'React' }).locator('.message-text span').first()
  await expectInOrder(message)
  // Its answer has begun, so it has arrived.
  await expect(page.locator('[data-message-id]')).toHaveCount(6)
  await page.goto(`/en/chat/${conversationId}`)
  await expectInOrder(message)
})

test('a title too long for its row keeps the beginning of its number', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
  await apiOf(page).updateConversation(conversationId, {
    title: 'شمارهٔ کارت: 6037 9911 2233 4455 6677 8899 1234',
  })
  for (const language of ['fa', 'en']) {
    await page.goto(`/${language}/chat`)
    const title = page.locator('[data-conversation-id] bdi').first()
    await expect(title).toContainText('6037')
    const shown = await shownIn(title)
    expect(shown).toContain('6037 9911')
    expect(shown).not.toContain('1234')
  }
})

async function expectInOrder(place: Locator) {
  const shown = await shownIn(place)
  for (const part of ['6037 9911 2233', '1/2 = 2/4', 'Mac (16 GB)', 'C++']) {
    expect(shown).toContain(part)
  }
  // A Persian question begins at the right, also with a Latin name.
  expect(shown).toMatch(/React$/)
}
