import { readFileSync } from 'node:fs'
import { piecesOf } from '../../service/answers/speech.ts'
import type { Measure } from '../measure.ts'
import { longestTask, watchThread } from '../threadTime.ts'

/** Every kind of block, diagrams and formulas included; ten of them are 60 KB. */
const DOCUMENT = `${readFileSync('app/playground/markdown-stream/stressDocument.txt', 'utf8')}\n\n`
const AS_MODELS_WRITE = piecesOf(DOCUMENT)
/** Four times as much in each chunk. */
const hurried = (documents: number) => DOCUMENT.repeat(documents).match(/[\s\S]{1,40}/gu)!

/** The hardest text there is, at 60 chunks a second. */
export const measure: Measure = async ({ app, signIn, createPerson, fillWorkspace, dictate }) => {
  const asker = await createPerson()
  const page = await signIn(asker)

  /** On a page that has just loaded: what draws code, formulas and diagrams comes during the answer. */
  async function openConversation() {
    const conversationId = await fillWorkspace({ uid: asker.uid, conversations: 1, messages: 4 })
    await page.goto(`${app}/chat/${conversationId}`)
    await page.locator('.answer-block').first().waitFor()
    await page.waitForTimeout(2000)
    return async (chunks: string[]) => {
      await dictate({ asker, conversationId, chunks })
      // Until the last words are shown and the stored copy has taken over.
      await page.waitForTimeout(2000)
      // All thirty were drawn.
      await page.locator('.answer-diagram svg').nth(29).waitFor()
    }
  }

  let stream = await openConversation()
  const longest = await longestTask(page, () => stream(hurried(10)))

  stream = await openConversation()
  const workedMs = await watchThread(page)
  async function busyDuring(chunks: string[]) {
    const [before, start] = [await workedMs(), performance.now()]
    await page.waitForTimeout((chunks.length / 60) * 1000)
    return (((await workedMs()) - before) / (performance.now() - start)) * 100
  }
  const ended = stream([...AS_MODELS_WRITE, ...hurried(8), ...AS_MODELS_WRITE])
  const first = await busyDuring(AS_MODELS_WRITE)
  await busyDuring(hurried(8))
  const last = await busyDuring(AS_MODELS_WRITE)
  await ended
  return [
    { what: 'longest task while a 60 KB answer streams', measured: longest, budget: 50, unit: 'ms' },
    { what: 'main thread busy during its first 6 KB', measured: first, budget: 30, unit: '%' },
    { what: 'main thread busy during its last 6 KB', measured: last, budget: 30, unit: '%' },
  ]
}
