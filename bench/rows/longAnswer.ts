import { readFileSync } from 'node:fs'
import type { Measure } from '../measure.ts'
import { longestTask, watchThread } from '../threadTime.ts'

/** Every kind of block, diagrams and formulas included; ten of them are 60 KB. */
const DOCUMENT = readFileSync('app/content/markdown/stressDocument.txt', 'utf8')
const cut = (text: string, size: number) => text.match(new RegExp(`[^]{1,${size}}`, 'gu'))!
const documents = (count: number) => `${DOCUMENT}\n\n`.repeat(count)

/** The hardest text there is, at 60 chunks a second. */
export const measure: Measure = async ({ app, signIn, createPerson, fillWorkspace, dictate }) => {
  const asker = await createPerson()
  const page = await signIn(asker)

  /** On a page that has just loaded: whatever draws code, formulas and diagrams comes during the answer. */
  async function prepare(chunks: string[]) {
    const conversationId = await fillWorkspace({ uid: asker.uid, conversations: 1, messages: 4 })
    await page.goto(`${app}/chat/${conversationId}`)
    await page.locator('.answer-block').first().waitFor()
    await page.waitForTimeout(2000)
    return () => dictate({ asker, conversationId, chunks })
  }

  /** In percent, for each fifth of the answer. */
  async function busyDuring(chunks: string[]) {
    const stream = await prepare(chunks)
    const workedMs = await watchThread(page)
    const ended = stream()
    const fifths: number[] = []
    while (fifths.length < 5) {
      const [before, start] = [await workedMs(), performance.now()]
      await page.waitForTimeout(((chunks.length / 60) * 1000) / 5)
      fifths.push((((await workedMs()) - before) / (performance.now() - start)) * 100)
    }
    await ended
    await page.locator('.answer-diagram svg').last().waitFor()
    return fifths
  }

  const long = cut(documents(10), 40)
  const stream = await prepare(long)
  // Until the last words are shown and the stored copy has taken over.
  const longest = await longestTask(page, () => stream().then(() => page.waitForTimeout(2000)))
  const fifths = await busyDuring(long)
  const wordByWord = await busyDuring(cut(documents(2), 12))
  const mean = (shares: number[]) => shares.reduce((sum, share) => sum + share) / shares.length
  return [
    { what: '60 KB answer: longest task', measured: longest, budget: 50, unit: 'ms' },
    { what: '60 KB answer: busy, 40 letters a chunk', measured: mean(fifths), budget: 30, unit: '%' },
    { what: '60 KB answer: busy in its last fifth', measured: fifths[4]!, budget: 30, unit: '%' },
    { what: '12 KB answer: busy, 12 letters a chunk', measured: mean(wordByWord), budget: 30, unit: '%' },
  ]
}
