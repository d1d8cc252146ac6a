import type { AskResearchRequest } from '../../api/operations/laboratory'
import { isPersian } from '../isPersian'
import { AnswerFailure, type AnswerScript, type ScriptTools } from './runAnswer'
import { isMarked } from './scripts'
import { createSpeech } from './speech'
import * as en from './texts/laboratory.en'
import * as fa from './texts/laboratory.fa'
import type { ReceivedWithRun } from './texts/receivedQuestion'

export type LaboratoryScript = (tools: Pick<ScriptTools, 'wait'>) => ReturnType<AnswerScript>

type ResearchRun = Pick<
  AskResearchRequest,
  'prompt' | 'depth' | 'breadth' | 'researchModel' | 'synthesisModel'
>

const PARTS_BEFORE_TROUBLE = 2
const SLOWDOWN = 8
const A_DAY = 24 * 3_600_000

const textsFor = (prompt: string) => (isPersian(prompt) ? fa.texts : en.texts)

/** Every member answers, then judges the others; the ranking and a verdict follow. */
export const deliberate = (prompt: string, members: string[], received: ReceivedWithRun): LaboratoryScript =>
  async function* ({ wait }) {
    const texts = textsFor(prompt)
    const { say } = createSpeech()
    const seats = members.map((modelName, index) => ({ modelName, label: texts.label(index) }))
    for (const [index, seat] of seats.entries()) {
      await wait(900)
      yield {
        type: 'council-response',
        ...seat,
        text: texts.opinions[index % texts.opinions.length]!(prompt),
      }
    }
    const labels = seats.map((seat) => seat.label)
    for (const [index, { modelName }] of seats.entries()) {
      await wait(700)
      const evaluations = labels.map((label, place) => ({ label, ...texts.judgements[place % 3]! }))
      const finalRanking = index === 1 ? [labels[1]!, labels[0]!, ...labels.slice(2)] : labels
      yield { type: 'council-evaluation', modelName, evaluations, finalRanking }
    }
    await wait(500)
    const rankings = seats.map((seat, index) => ({
      ...seat,
      averageRank: [1.33, 1.67][index] ?? index + 1,
      rankingsCount: seats.length,
    }))
    yield { type: 'council-ranking-summary', rankings }
    yield* say(`${texts.verdict(prompt)}\n\n${texts.received(received)}`)
  }

/** Rounds of searches, each with a source and what was learnt from it, then the report. */
export const research = (
  { prompt, depth, breadth, researchModel, synthesisModel }: ResearchRun,
  received: ReceivedWithRun,
): LaboratoryScript =>
  async function* ({ wait }) {
    const texts = textsFor(prompt)
    const { say } = createSpeech()
    const run = {
      topic: prompt,
      depth,
      breadth,
      researchModel,
      synthesisModel,
      startedAt: new Date().toISOString(),
    }
    const counts = { totalQueries: 0, totalAcceptedResults: 0 }
    yield { type: 'agentic-research-run', ...run, ...counts, status: 'running', completedAt: null }
    for (let round = 1; round <= depth; round++) {
      for (let order = 1; order <= breadth; order++) {
        await wait(500)
        const angle = texts.angles[counts.totalQueries % texts.angles.length]!
        const query = `${prompt.slice(0, 60)}: ${angle}`
        const url = `https://library.example/${round}-${order}`
        yield { type: 'agentic-research-query', query, depth: round, order }
        await wait(400)
        yield {
          type: 'agentic-research-source',
          query,
          title: texts.sourceTitle(angle),
          url,
          snippet: texts.snippet,
        }
        const learning = texts.learning(angle)
        yield {
          type: 'agentic-research-learning',
          query,
          sourceUrl: url,
          learning,
          followUpQuestions: [texts.followUp(angle)],
        }
        counts.totalQueries++
        counts.totalAcceptedResults++
        yield {
          type: 'agentic-research-progress',
          completedQueries: counts.totalQueries,
          acceptedResults: counts.totalAcceptedResults,
        }
      }
    }
    yield {
      type: 'agentic-research-run',
      ...run,
      ...counts,
      status: 'completed',
      completedAt: new Date().toISOString(),
    }
    yield* say(`${texts.report(prompt, counts.totalQueries)}\n\n${texts.received(received)}`)
  }

/** `demo:slow` stretches a run; `demo:error` and `demo:hang` interrupt it after its first parts. */
export const withTrouble = (prompt: string, script: LaboratoryScript): AnswerScript =>
  async function* (tools) {
    const slowdown = isMarked(prompt, 'slow') ? SLOWDOWN : 1
    const wait = (milliseconds: number) => tools.wait(milliseconds * slowdown)
    let parts = 0
    for await (const part of script({ wait })) {
      yield part
      if (++parts !== PARTS_BEFORE_TROUBLE) continue
      if (isMarked(prompt, 'error')) throw new AnswerFailure('MODEL_OVERLOADED', 503)
      if (isMarked(prompt, 'hang')) await tools.wait(A_DAY)
    }
  }
