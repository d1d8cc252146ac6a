import { dictateAnswer, fillWorkspace, signedInPerson } from './localService'
import { WITH_MOTION } from './motion'
import { button, expect, type Page, test } from './test'
import { logTranscript } from './transcriptLog'
import { ask, messages, openConversation } from './writing'

test.use(WITH_MOTION)

const transcript = (page: Page) => page.locator('[data-virtual-scroll-root]')
const fromEnd = (page: Page) =>
  transcript(page).evaluate(
    ({ scrollHeight, scrollTop, clientHeight }) => scrollHeight - scrollTop - clientHeight,
  )

const streamed = (page: Page, chunks: number) =>
  expect
    .poll(async () => Number((await page.locator('output').innerText()).match(/chunk (\d+)/)?.[1]), {
      timeout: 30_000,
    })
    .toBeGreaterThanOrEqual(chunks)

const largest = (moves: number[]) => Math.max(0, ...moves.map(Math.abs))

async function open(page: Page, { locale = 'en', query = '' } = {}) {
  await page.goto(`/${locale}/playground/transcript?${query}`)
  await expect(page.getByText('messages,')).toBeVisible()
  await restingPlace(page)
  await expect.poll(() => fromEnd(page)).toBeLessThanOrEqual(2)
}

/** The row at the top of the view, and how far it is scrolled out of it. */
const reading = (page: Page) =>
  transcript(page).evaluate((root) => {
    const view = root.getBoundingClientRect()
    const rows = [...root.querySelectorAll<HTMLElement>('[data-row-key]')]
    const row = rows.find((candidate) => candidate.getBoundingClientRect().bottom > view.top + 1)!
    return { key: row.dataset.rowKey, top: Math.round(row.getBoundingClientRect().top - view.top) }
  })

/** Where the reader is once nothing moves any more. */
async function restingPlace(page: Page) {
  let last: Awaited<ReturnType<typeof reading>> | undefined
  await expect(async () => {
    const before = last
    last = await reading(page)
    expect(last).toEqual(before)
  }).toPass()
  return last!
}

async function openLongAnswer(page: Page) {
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
  const paragraphs = Array.from({ length: 40 }, (_, i) => `Paragraph ${i + 1}: ${'it goes on. '.repeat(25)}`)
  await dictateAnswer(person, conversationId, paragraphs.join('\n\n'))
  await page.goto(`/en/chat/${conversationId}`)
  await expect(page.locator('.composer-text')).toBeVisible()
  await restingPlace(page)
}

/** The number of the first paragraph in view. */
const firstParagraph = (page: Page) =>
  transcript(page).evaluate((root) => {
    const { top } = root.getBoundingClientRect()
    const paragraph = [...root.querySelectorAll('p')].find((p) => p.getBoundingClientRect().bottom > top)
    return Number(paragraph!.textContent!.match(/\d+/))
  })

for (const locale of ['fa', 'en']) {
  test(`an answer is followed without a tremble until one scrolls up (${locale})`, async ({ page }) => {
    await open(page, { locale, query: 'total=600' })
    await transcript(page).hover()
    await page.getByRole('button', { name: 'Send' }).click()
    await page.mouse.move(400, 400)
    await streamed(page, 150)

    const following = await logTranscript(page)
    await streamed(page, 250)
    expect(Math.max(...(await following()))).toBeLessThanOrEqual(0)

    await page.mouse.wheel(0, -600)
    await expect(page.getByRole('button', { name: /latest|تازه/ })).toBeVisible()
    await expect.poll(() => fromEnd(page)).toBeGreaterThan(300)
    const staying = await logTranscript(page)
    await streamed(page, 400)
    expect(largest(await staying())).toBeLessThanOrEqual(2)

    await page.getByRole('button', { name: /latest|تازه/ }).click()
    await expect.poll(() => fromEnd(page)).toBeLessThanOrEqual(2)
  })
}

test('what is pressed or selected while an answer arrives stays where it is', async ({ page }) => {
  await open(page, { query: 'total=60' })
  await page.getByRole('button', { name: 'Send' }).click()
  await streamed(page, 150)
  await transcript(page).hover()
  await page.mouse.down()
  const pressed = await logTranscript(page)
  await streamed(page, 200)
  expect(largest(await pressed())).toBeLessThanOrEqual(2)

  await page.mouse.up()
  await expect.poll(() => fromEnd(page)).toBeLessThanOrEqual(2)
  await transcript(page).evaluate((root) => {
    const { top } = root.getBoundingClientRect()
    const paragraphs = [...root.querySelectorAll('p')]
    getSelection()!.selectAllChildren(paragraphs.find((p) => p.getBoundingClientRect().bottom > top)!)
  })
  const selected = await logTranscript(page)
  await streamed(page, 400)
  expect(largest(await selected())).toBeLessThanOrEqual(2)
})

test('the buttons below an answer wait for its last words', async ({ page }) => {
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 0 })
  await page.goto(`/en/chat/${conversationId}`)
  await expect(page.getByRole('textbox')).toBeFocused()
  await dictateAnswer(person, conversationId, ...Array(60).fill('It goes on, and on. '.repeat(4)), 'The end.')
  const regenerate = button(page, 'Regenerate')
  await regenerate.waitFor()
  expect(await page.locator('.chat-markdown').innerText()).toContain('The end.')

  await page.reload()
  await expect(regenerate).toBeEnabled()
  await page.getByRole('textbox').press('ArrowUp')
  await expect(page.getByRole('textbox')).toHaveText('Go on.')
  await page.getByRole('textbox').fill('demo:code')
  await page.keyboard.press('Enter')
  await expect(regenerate).not.toBeAttached()
  await regenerate.waitFor()
  expect(await page.locator('.chat-markdown').innerText()).toContain('3, 2])])')
})

test('“Copy” below a question stays in its place while an answer is written', async ({ page }) => {
  await openConversation(page)
  const question = messages(page).first()
  const place = async () => (await button(question, 'Copy').boundingBox())!.x
  await expect(button(question, 'Edit message')).toBeAttached()
  const before = await place()
  await ask(page, 'demo:hang')
  await expect(button(question, 'Edit message')).not.toBeAttached()
  expect(await place()).toBe(before)
})

test('a code block at the end stays in view when long lines are wrapped', async ({ page }) => {
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
  const block = `\`\`\`js\n${`// ${'a long line '.repeat(40)}\n`.repeat(5)}\`\`\`\n\n`
  await dictateAnswer(person, conversationId, block.repeat(8))
  await page.goto(`/en/chat/${conversationId}`)
  const menu = page.getByRole('button', { name: 'Code options' })
  for (const choice of ['Scroll long lines', 'Wrap long lines']) {
    await restingPlace(page)
    await menu.nth(-2).click()
    await page.getByRole('menuitem', { name: choice }).click()
  }
  await restingPlace(page)
  await expect(menu.nth(-2)).toBeInViewport()
})

for (const [place, y] of Object.entries({ 'a message': 300, 'the header': 10 })) {
  test(`a selection that ends in ${place} holds every message up to there`, async ({ page }) => {
    const { uid } = await signedInPerson(page)
    const { conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 60 })
    await page.goto(`/en/chat/${conversationId}`)
    await expect(page.getByRole('textbox')).toBeFocused()
    const last = page.getByText('Message 60')
    await last.click()
    await page.mouse.wheel(0, -3000)
    await expect(last).not.toBeInViewport()
    await restingPlace(page)
    await page.mouse.move(640, y)
    await page.keyboard.down('Shift')
    await page.mouse.click(640, y)
    await page.keyboard.up('Shift')
    const selected = async () =>
      (await page.evaluate(() => String(getSelection()))).match(/(?<=Message )\d+/g)?.map(Number) ?? []
    await expect.poll(async () => (await selected()).length).toBeGreaterThan(15)
    const [first, ...others] = await selected()
    expect(others).toEqual(others.map((_, index) => first! + index + 1))
  })
}

test('“Select all” also takes the messages that are out of sight', async ({ page }) => {
  const { uid } = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 28 })
  await page.goto(`/en/chat/${conversationId}`)
  await expect(page.getByRole('textbox')).toBeFocused()
  await page.getByText('Message 28').click()
  await page.keyboard.press('ControlOrMeta+a')
  const selected = () => page.evaluate(() => String(getSelection()).match(/Message \d+/g)?.length)
  await expect.poll(selected).toBe(28)
})

test('a conversation is printed as a whole and by itself, and stays where it is', async ({ page }) => {
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 2, messages: 28 })
  await page.goto(`/en/chat/${conversationId}`)
  await expect(page.locator('.composer-text')).toBeVisible()
  const before = await restingPlace(page)
  const rows = page.locator('[data-message-id]')
  expect(await rows.count()).toBeLessThan(28)
  await page.pdf()
  const after = await restingPlace(page)
  expect(after.key).toBe(before.key)
  expect(Math.abs(after.top - before.top)).toBeLessThan(3)

  await page.emulateMedia({ media: 'print' })
  // Firefox doesn't wait for the next tick.
  const printed = await page.evaluate(() => {
    dispatchEvent(new Event('beforeprint'))
    return document.querySelectorAll('[data-message-id]').length
  })
  expect(printed).toBe(28)
  const { height } = (await transcript(page).boundingBox())!
  expect(height).toBeGreaterThan(3 * page.viewportSize()!.height)
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await expect(page.getByRole('link').or(page.getByRole('button')).or(page.getByRole('textbox'))).toHaveCount(
    0,
  )
})

test('twenty older pages arrive above the reader without a jump, each asked for once', async ({ page }) => {
  await open(page, { query: 'total=660&loaded=60' })
  await transcript(page).hover()
  for (let pages = 1; pages <= 20; pages++) {
    const { key } = await reading(page)
    const moves = await logTranscript(page)
    await transcript(page).evaluate((root) => root.scrollTo(0, 300))
    await expect(page.locator('output')).toContainText(`${60 + pages * 30} messages, asked ${pages} times`)
    expect((await reading(page)).key).not.toBe(key)
    expect(largest(await moves())).toBeLessThanOrEqual(2)
  }
  await expect(page.locator('output')).toContainText('660 messages, asked 20 times')
})

test('one comes back to where one left', async ({ page }) => {
  await open(page)
  await transcript(page).hover()
  await page.getByRole('button', { name: 'Jump to the middle' }).click()
  await expect(page.locator('[data-row-key="message:m2500"]')).toBeInViewport()
  await page.mouse.wheel(0, 250)
  const left = await restingPlace(page)

  await page.getByRole('button', { name: 'Leave' }).click()
  await page.getByRole('button', { name: 'Return' }).click()
  await expect.poll(() => reading(page)).toEqual(left)
})

test('the text stands still while one turns the wheel on at its end', async ({ page }) => {
  await openLongAnswer(page)
  await transcript(page).hover()
  await page.mouse.wheel(0, 100)
  await restingPlace(page)
  const moves = await logTranscript(page)
  for (let turn = 0; turn < 5; turn++) {
    await page.mouse.wheel(0, 100)
    await restingPlace(page)
  }
  expect(largest(await moves())).toBe(0)
})

test('a scroll by key goes its whole way through rows that were never drawn', async ({ page }) => {
  await open(page, { query: 'total=600' })
  await transcript(page).focus()
  const distance = await transcript(page).evaluate((root) => {
    const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(root)
    return (root.clientHeight - parseFloat(scrollPaddingTop) - parseFloat(scrollPaddingBottom)) * 0.875
  })
  // At its end, the page follows until it notices the scroll, and may take the first pixels back.
  await page.keyboard.press('PageUp')
  await expect.poll(() => fromEnd(page)).toBeGreaterThan(distance / 2)
  await restingPlace(page)
  for (let press = 0; press < 8; press++) {
    const moves = await logTranscript(page)
    const missing = async () => distance - (await moves()).reduce((sum, move) => sum + move, 0)
    await page.keyboard.press('PageUp')
    await expect.poll(missing, { message: `press ${press}` }).toBeLessThanOrEqual(2)
    await restingPlace(page)
    expect(await missing()).toBeGreaterThanOrEqual(-2)
  }

  await page.keyboard.press('Home')
  await expect(page.getByText('Beginning of conversation')).toBeInViewport()
})

test('an acknowledged message stays the same element, and rises once', async ({ page }) => {
  await open(page, { query: 'total=60' })
  await page.evaluate(() => {
    document.addEventListener('animationstart', ({ animationName }) => {
      if (animationName === 'message-settle') document.body.dataset.settled = ''
    })
  })
  await page.getByRole('button', { name: 'Send' }).click()
  const row = page.locator('[data-row-key="message:local-1"]')
  const sent = await row.elementHandle()
  await expect(row.getByRole('img', { name: 'Sent' })).toBeVisible()
  expect(await row.evaluate((now, before) => now === before, sent)).toBe(true)
  const onceSettled = await page.waitForFunction(() => {
    const isOver = 'settled' in document.body.dataset && !document.querySelector('.message-settling')
    return isOver && document.getAnimations().map((motion) => (motion as CSSAnimation).animationName)
  })
  expect(await onceSettled.jsonValue()).not.toContain('message-rise')
})

test('a page that fails is not asked for without end', async ({ page }) => {
  await open(page, { query: 'total=600&loaded=60' })
  await page.getByLabel('older pages fail').check()
  await transcript(page).hover()
  await page.mouse.wheel(0, -100_000)
  await expect(page.locator('output')).toContainText('asked 2 times')
  const asked = Date.now()
  await expect(page.locator('output')).toContainText('asked 3 times')
  expect(Date.now() - asked).toBeGreaterThan(1500)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('the end stays in view when the keyboard closes and the phone is turned', async ({ page }) => {
    await page.setViewportSize({ width: 390, height: 480 })
    await open(page, { locale: 'en', query: 'total=600' })
    await page.getByRole('button', { name: 'Send' }).tap()
    await streamed(page, 200)
    await page.setViewportSize({ width: 390, height: 844 })
    await streamed(page, 400)
    await expect.poll(() => fromEnd(page)).toBeLessThan(100)
    await page.setViewportSize({ width: 844, height: 390 })
    await expect.poll(() => fromEnd(page)).toBeLessThan(10)
  })

  test('turning the phone keeps the paragraph that is being read', async ({ page }) => {
    await openLongAnswer(page)
    await transcript(page).evaluate((root) => {
      root.scrollTop -= 4000
    })
    await restingPlace(page)
    const first = await firstParagraph(page)
    for (const size of [
      { width: 844, height: 390 },
      { width: 390, height: 844 },
    ]) {
      await page.setViewportSize(size)
      await restingPlace(page)
      expect(Math.abs((await firstParagraph(page)) - first)).toBeLessThanOrEqual(1)
    }
  })

  test('turning the phone keeps the paragraph of an answer that is being written', async ({ page }) => {
    const person = await signedInPerson(page)
    const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
    await page.goto(`/en/chat/${conversationId}`)
    // Until the first touch, a page that has just opened stays at its end.
    await transcript(page).tap()
    const paragraphs = Array.from({ length: 40 }, (_, i) => `Paragraph ${i + 1}: ${'it goes on. '.repeat(9)}`)
    const words = Array.from({ length: 500 }, (_, i) => (i % 20 ? 'word ' : '\n\n'))
    const answer = dictateAnswer(person, conversationId, paragraphs.join('\n\n'), ...words)
    await expect(page.getByText('Paragraph 40:')).toBeAttached()
    const paragraph = page.getByText('Paragraph 20:')
    await paragraph.evaluate((element) => element.scrollIntoView())
    await restingPlace(page)
    for (const size of [
      { width: 844, height: 390 },
      { width: 390, height: 844 },
    ]) {
      await page.setViewportSize(size)
      await restingPlace(page)
      await expect(paragraph).toBeInViewport()
    }
    await answer
  })

  for (const locale of ['fa', 'en']) {
    test(`a finger scrolls, and the answer goes on below (${locale})`, async ({ page }) => {
      await open(page, { locale, query: 'total=600' })
      await page.getByRole('button', { name: 'Send' }).tap()
      await streamed(page, 200)

      const touch = await page.context().newCDPSession(page)
      await touch.send('Input.synthesizeScrollGesture', { x: 200, y: 400, yDistance: 400, speed: 1600 })
      await expect.poll(() => fromEnd(page)).toBeGreaterThan(200)
      const staying = await logTranscript(page)
      await streamed(page, 400)
      expect(largest(await staying())).toBeLessThanOrEqual(2)
    })
  }
})

test('at 400 % zoom, lines can be read between the header and the composer, and no button covers another', async ({
  page,
}) => {
  await page.setViewportSize({ width: 341, height: 162 })
  await openLongAnswer(page)
  const menu = page.locator('main > header').getByRole('button', { name: 'Show or hide the sidebar' })
  const readable = async () => {
    const composer = (await page.locator('.composer-text').boundingBox())!
    const header = (await page.locator('main > header').boundingBox())!
    return composer.y - Math.max(0, header.y + header.height)
  }
  await expect(menu).toBeInViewport()
  expect(await readable()).toBeGreaterThan(50)
  await transcript(page).hover()
  await page.mouse.wheel(0, -400)
  // Within one frame, both turns would be a single one.
  await restingPlace(page)
  await page.mouse.wheel(0, 100)
  await expect(menu).not.toBeInViewport()
  expect(await readable()).toBeGreaterThan(90)
  await menu.focus()
  await expect(menu).toBeInViewport()

  await transcript(page).press('Home')
  const arrow = (await page.getByRole('button', { name: 'Jump to the latest message' }).boundingBox())!
  const copy = (await button(messages(page).first(), 'Copy').boundingBox())!
  expect(copy.x + copy.width).toBeLessThanOrEqual(arrow.x)
})

test('a long conversation of the service opens at its end, grows upwards and is found again as it was left', async ({
  page,
}) => {
  const { uid } = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid, conversations: 2, messages: 600 })
  const olderPages: string[] = []
  page.on('request', (request) => {
    if (request.url().includes(`${conversationId}/messages?cursor=`)) olderPages.push(request.url())
  })
  await page.goto(`/en/chat/${conversationId}`)
  await expect(transcript(page)).toContainText('Message 600')
  await expect.poll(() => fromEnd(page)).toBeLessThanOrEqual(2)

  await transcript(page).hover()
  for (let loaded = 0; loaded < 3; loaded++) {
    await expect(async () => {
      await page.mouse.wheel(0, -1500)
      expect(olderPages.length).toBeGreaterThan(loaded)
    }).toPass()
  }
  expect(new Set(olderPages).size).toBe(olderPages.length)

  const left = await restingPlace(page)
  await page.getByRole('link', { name: /Conversation 2/ }).click()
  await expect(page.getByText('Beginning of conversation')).toBeVisible()
  await page.goBack()
  await expect.poll(() => reading(page)).toEqual(left)
})

test('the day and the hours follow the calendar and the time zone while the page stays open', async ({
  page,
}) => {
  await page.clock.install()
  const { uid } = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid, conversations: 1, messages: 2 })
  await page.goto(`/en/chat/${conversationId}`)
  const time = transcript(page).locator('article time').last()
  await expect(transcript(page).getByText('Today')).toBeVisible()
  const hour = await time.innerText()

  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setTimezoneOverride', { timezoneId: 'Asia/Kathmandu' })
  await page.clock.fastForward('01:00')
  await expect(time).not.toHaveText(hour)

  await page.clock.fastForward('24:00:00')
  await expect(transcript(page).getByText('Yesterday')).toBeVisible()
})
