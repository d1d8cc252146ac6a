/*
 * Measures how long texts of extreme shape block the main thread, first stored and then streamed.
 * A stored text is dictated into a conversation of its own, which the page then opens three times;
 * afterwards the table arrives piece by piece on a page that is already open. One asker and one
 * page serve both parts, and the stored rows are returned ahead of the two streaming figures.
 */
import type { Measure, Measurement } from '../measure.ts'
import { longestTask, middleOf, watchThread } from '../threadTime.ts'

const SIZE = 60_000
/**
 * The count is cut to a whole number: a unit of seven characters goes 8,571 times into 60,000,
 * which gives 59,997.
 */
const filled = (unit: string) => unit.repeat(SIZE / unit.length)
const ROWS = Array.from({ length: 2000 }, (_, row) => `| ${row} | Name ${row} | **${row * 7}** |\n`)
const TABLE = ['| No. | Name | Sum |\n|---|---|--:|\n', ...ROWS]

const STORED = {
  'a table': TABLE.join(''),
  'one word': filled('a'),
  'one Persian word': filled('ب'),
  digits: `عدد ${filled('1')}`,
  stars: `${'*'.repeat(SIZE / 2)}a${'*'.repeat(SIZE / 2)}`,
  brackets: filled('![a'),
  'list items': filled('- a\n'),
  lines: filled('a\n'),
  marks: filled('*a* '),
  'Latin names in a Persian line': filled('زبان C# و '),
  formulas: filled('$x^2$\n\n'),
  'code blocks': filled('```\na\n```\n'),
  'one line of code': `\`\`\`js\n${filled('a=1;')}\n\`\`\``,
}

/** No text of 60 KB holds the page, however it is built. */
export const measure: Measure = async ({ app, signIn, createPerson, fillWorkspace, dictate }) => {
  const asker = await createPerson()
  const page = await signIn(asker)
  const newConversation = () => fillWorkspace({ uid: asker.uid, conversations: 1, messages: 2 })
  const rows: Measurement[] = []

  for (const [name, text] of Object.entries(STORED)) {
    const conversationId = await newConversation()
    // Words of any length can stand in a question too.
    const question = /word|digits/.test(name) ? text : undefined
    // The blank line sets the closing words apart from the text, and the openings below wait for
    // them.
    await dictate({ asker, conversationId, question, chunks: [`${text}\n\nThe very end.`] })
    const times: number[] = []
    // The middle of three counts, since single openings vary.
    for (let turn = 0; turn < 3; turn++) {
      // Leaving the last text's thousands of elements is work of its own.
      await page.goto('about:blank')
      const time = await longestTask(page, async () => {
        await page.goto(`${app}/chat/${conversationId}`)
        await page
          .locator('.answer-block:last-child', { hasText: 'The very end.' })
          .waitFor({ timeout: 90_000 })
        await page.waitForTimeout(1000)
      })
      times.push(time)
    }
    const measured = middleOf(times)
    rows.push({ what: `longest task, opening 60 KB of ${name}`, measured, budget: 200, unit: 'ms' })
  }

  const conversationId = await newConversation()
  await page.goto(`${app}/chat/${conversationId}`)
  await page.locator('.answer-block').first().waitFor()
  const workedMs = await watchThread(page)
  let busy = 0
  const longest = await longestTask(page, async () => {
    // The elements are awaited in order, so the clock starts after the first reading has come
    // back.
    const [before, start] = [await workedMs(), performance.now()]
    await dictate({ asker, conversationId, chunks: TABLE })
    // A header row and 2,000 others make 2,001, so the last row has to be drawn too. Four checks a
    // second burden the watched thread less than one on every frame.
    await page.waitForFunction(() => document.querySelectorAll('tr').length > 2000, null, { polling: 250 })
    // 600 ms of work within 3,000 ms would give 20.
    busy = (((await workedMs()) - before) / (performance.now() - start)) * 100
  })
  return [
    ...rows,
    { what: 'longest task while 2,000 table rows stream', measured: longest, budget: 200, unit: 'ms' },
    { what: 'main thread busy meanwhile', measured: busy, budget: 30, unit: '%' },
  ]
}
