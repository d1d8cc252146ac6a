import { setTimeout as pause } from 'node:timers/promises'
import type { ContentPart } from '../../api/content'
import { ENTRY_LIMITS } from '../../api/entryLimits'
import type { Brain, CustomInstructions, UserMessage } from '../../api/records'
import { attachmentsFromParts } from '../../app/content/attachments/partAttachments'
import { searchEntries } from '../brainSearch'
import { addEntry, deleteEntry } from '../brains'
import type { ConversationRow } from '../conversations'
import { saveFile } from '../files'
import { isPersian } from '../isPersian'
import { ServiceError, type Services, type ServiceUser } from '../route'
import { readSetting } from '../settings'
import { isManager, readWorkspace } from '../workspaces'
import { compactHistory, react } from './effects'
import { AnswerFailure, type AnswerScript, type ScriptTools } from './runAnswer'
import { paintPicture } from './samplePicture'
import { createSpeech } from './speech'
import * as en from './texts/en'
import * as fa from './texts/fa'

export interface Scene {
  services: Services
  conversation: ConversationRow
  question: UserMessage
  asker: ServiceUser
  /** As the catalogue shows it, or the automatic choice's own name. */
  modelName: string
  effort?: string
  brain?: Brain
}

interface Stage extends Scene, ScriptTools, ReturnType<typeof createSpeech> {
  /** In the language of the question. */
  texts: typeof fa.texts
}

type Script = (stage: Stage) => AsyncGenerator<ContentPart>

/** Picked by `demo:<word>` anywhere in a question. A route acts on `reject` and `lost` before there is an answer. */
const SCRIPTS = {
  async *think({ think, say, wait, texts }) {
    for (const thought of texts.thoughts) {
      yield* think(thought)
      await wait(400)
    }
    yield* say(texts.afterThinking)
  },

  async *search({ useTool, think, say, wait, texts, services }) {
    yield* think(texts.beforeSearch)
    yield* useTool('webSearch', { query: texts.searchQuery }, async () => {
      await wait(1200)
      return { results: texts.sources.map((source, index) => toResult(services.origin, source, index)) }
    })
    yield* say(texts.afterSearch)
  },

  async *recall({ useTool, say, wait, texts, services, brain, question }) {
    if (!brain) return yield* say(texts.noBrain)
    const query = question.content.replace(/demo:\w+/g, '').trim() || brain.name
    let found = searchEntries(services.store, brain.id, query, 5)
    if (found.length === 0) found = searchEntries(services.store, brain.id, texts.commonWords, 5)
    const toHit = ({ entry, snippet, similarity }: (typeof found)[number]) => ({
      entryId: entry.id,
      title: entry.title,
      snippet,
      similarity,
    })
    yield* useTool('search_brain', { query }, async () => {
      await wait(900)
      return { brainName: brain.name, hits: found.map(toHit) }
    })
    const titles = found.map(({ entry }) => `- ${entry.title}`).join('\n')
    yield* say(titles ? `${texts.recalled(brain.name)}\n\n${titles}` : texts.nothingRecalled(brain.name))
  },

  async *remember({ useTool, say, wait, texts, services, brain, question, conversation }) {
    if (!brain) return yield* say(texts.noBrain)
    const content = question.content.replace(/demo:\w+/g, '').trim() || texts.memory
    const title =
      content
        .split(/[.\n،؛:!؟?]/)[0]!
        .slice(0, 80)
        .trim() || texts.memory
    if (content.length > ENTRY_LIMITS.content) {
      yield* useTool('save_to_brain', { title, content }, () => ({ status: 'error', code: 'TEXT_TOO_LONG' }))
      return yield* say(texts.tooLongToRemember(ENTRY_LIMITS.content))
    }
    yield* useTool('save_to_brain', { title, content }, async () => {
      await wait(800)
      const entryId = addEntry(services, brain, { title, content, conversationId: conversation.id })
      return {
        status: 'completed',
        brainId: brain.id,
        brainName: brain.name,
        saved: 1,
        conflicts: 0,
        results: [{ status: 'saved', entryId }],
      }
    })
    yield* say(texts.remembered(brain.name))
  },

  async *forget({ useTool, say, wait, texts, services, brain, asker }) {
    if (!brain) return yield* say(texts.noBrain)
    const newest = services.store.one<{ id: string; title: string }>(
      'SELECT id, title FROM brain_entries WHERE brainId = ? AND conversationId IS NOT NULL ORDER BY createdAt DESC',
      brain.id,
    )
    if (!newest) return yield* say(texts.nothingToForget(brain.name))
    if (!isManager(readWorkspace(services.store, brain.workspaceId), asker.uid)) {
      const refusal = { status: 'error', code: 'ONLY_MANAGERS_MAY_DO_THIS' }
      yield* useTool('delete_from_brain', { entryIds: [newest.id] }, () => refusal)
      return yield* say(texts.notAllowedToForget)
    }
    yield* useTool('delete_from_brain', { entryIds: [newest.id] }, async () => {
      await wait(800)
      deleteEntry(services, brain, newest.id)
      return { status: 'completed', brainName: brain.name, deleted: 1, failed: 0 }
    })
    yield* say(texts.forgotten(newest.title))
  },

  async *react({ useTool, say, texts, services, conversation, question, answer }) {
    yield* useTool('react_to_message', { emoji: '🎉', messageId: question.id }, () => {
      react(services, conversation, question.id, '🎉', answer.modelName)
      return { status: 'completed' }
    })
    yield* say(texts.reacted)
  },

  async *code({ say, texts }) {
    yield* say(texts.code)
  },

  async *math({ say, texts }) {
    yield* say(texts.math)
  },

  async *diagram({ say, texts }) {
    yield* say(texts.diagram)
  },

  async *image({ think, say, wait, texts, services }) {
    yield* think(texts.beforePicture)
    await wait(1500)
    const bytes = paintPicture(Math.floor(Math.random() * 1000))
    const picture = saveFile(services, '', { name: 'picture.png', mediaType: 'image/png', bytes })
    yield { type: 'image', image: picture.url, mediaType: 'image/png', filename: texts.pictureName }
    yield* say(texts.picture)
  },

  async *file({ say, texts, services }) {
    yield* say(texts.file)
    const bytes = new TextEncoder().encode(`\uFEFF${texts.table}`)
    const table = saveFile(services, '', { name: texts.tableName, mediaType: 'text/csv', bytes })
    yield { type: 'file', data: table.url, mediaType: 'text/csv', filename: texts.tableName }
  },

  async *long({ think, say, texts }) {
    yield* think(texts.thoughts[0]!)
    yield* say([texts.longOpening, texts.code, texts.math, texts.diagram, texts.longClosing].join('\n\n'))
  },

  async *toolfail({ useTool, say, wait, texts }) {
    yield* useTool('webSearch', { query: texts.searchQuery }, async () => {
      await wait(1000)
      throw texts.toolError
    })
    yield* say(texts.afterToolError)
  },

  async *error({ say, texts }) {
    let pieces = 0
    for await (const part of say(texts.beforeError)) {
      yield part
      if (++pieces === 3) throw new AnswerFailure('MODEL_OVERLOADED', 503)
    }
  },

  async *slow({ say, wait, texts }) {
    const pieces = texts.slow.split(' ').length / 2
    for await (const part of say(texts.slow)) {
      yield part
      await wait(60_000 / pieces)
    }
  },

  async *hang({ say, wait, texts }) {
    yield* say(texts.hang)
    await wait(24 * 3_600_000)
  },

  async *compact({ say, wait, texts, services, conversation, question }) {
    const compacted = await compactHistory(services, conversation, question, texts.summary, () => wait(2500))
    yield* say(compacted ? texts.compacted : texts.nothingToCompact)
  },
} satisfies Record<Exclude<fa.DemoWord, 'reject' | 'lost'>, Script>

export const isMarked = (question: string, word: fa.DemoWord) => question.includes(`demo:${word}`)

/** For `demo:lost`: whoever asks waits for a minute in vain. */
export async function loseQuestion({ pace }: Services): Promise<never> {
  await pause(60_000 * pace)
  throw new ServiceError(504, 'NO_ANSWER')
}

export const chooseScript =
  (scene: Scene): AnswerScript =>
  (tools) => {
    const { content } = scene.question
    const word = /demo:(\w+)/.exec(content)?.[1] ?? ''
    const script: Script = Object.hasOwn(SCRIPTS, word) ? SCRIPTS[word as keyof typeof SCRIPTS] : plainAnswer
    const texts = isPersian(content) ? fa.texts : en.texts
    return script({ ...scene, ...tools, ...createSpeech(), texts })
  }

/** Lists what the server received with the question. */
async function* plainAnswer(stage: Stage) {
  const { think, say, texts, question, modelName, effort, brain, services, asker } = stage
  const instructions = readSetting<CustomInstructions>(services.store, asker.uid, 'instructions')
  const nickname = instructions?.active ? instructions.callName.trim() : undefined
  const quote = question.content.length > 120 ? `${question.content.slice(0, 120)}…` : question.content
  const files = attachmentsFromParts(question.contentParts).map(({ filename }) => filename ?? '')
  yield* think(texts.plainThought(quote))
  yield* say(texts.plain({ quote, modelName, effort, files, brainName: brain?.name, nickname }))
}

function toResult(origin: string, { title, url }: { title: string; url: string }, index: number) {
  return {
    title,
    url,
    favicon: null,
    image: index < 4 ? `${origin}/sample-picture/${index + 1}` : null,
  }
}
