import { operations } from '../../api/operations'
import type { LabMessagePage } from '../../api/records'
import { deliberate, type LaboratoryScript, research, withTrouble } from '../answers/laboratoryScripts'
import { beginAnswer, withRunningText } from '../answers/runAnswer'
import { isMarked, loseQuestion } from '../answers/scripts'
import type { ReceivedWithRun } from '../answers/texts/receivedQuestion'
import { checkContent } from '../checkInput'
import {
  addConversation,
  type ConversationRow,
  listConversations,
  pageOf,
  renameConversation,
  requireConversation,
  titleFrom,
  toConversation,
} from '../conversations'
import { attach } from '../files'
import { findLaboratory, type LaboratoryKind, openLaboratory, requireLaboratory } from '../laboratory'
import { allMessages } from '../messages'
import { postMessage } from '../postMessage'
import { route, ServiceError, type Services, type ServiceUser } from '../route'
import { COUNCIL_PRESETS, RESEARCH_CONFIG } from '../seeds/sampleLaboratories'
import { recordUsage } from '../usage'

export const routes = [
  route(operations.getCouncil, ({ store, user }) => ({ id: requireLaboratory(store, user.uid, 'council') })),
  route(operations.initializeCouncil, ({ store, user }) => ({
    id: openLaboratory(store, user.uid, 'council'),
  })),
  route(operations.getCouncilPresets, () => COUNCIL_PRESETS),
  route(operations.getCouncilConversations, ({ store, user, query }) =>
    listConversations(store, findLaboratory(store, user.uid, 'council') ?? '', query),
  ),
  route(operations.getCouncilConversationMessages, ({ user, params, query, ...services }) =>
    readPage(services, params.conversationId, user.uid, query),
  ),
  route(operations.askCouncil, ({ user, body, ...services }) => {
    const preset = COUNCIL_PRESETS.find(({ key }) => key === body.preset)
    if (!preset?.isAvailable) throw new ServiceError(422, 'COUNCIL_PRESET_NOT_AVAILABLE')
    return ask(services, user, 'council', {
      ...body,
      askFrom: preset.key,
      modelName: `council:${preset.key}`,
      script: (received) => deliberate(body.prompt, preset.requiredModels, received),
    })
  }),

  route(operations.getAgenticResearch, ({ store, user }) => ({
    id: requireLaboratory(store, user.uid, 'research'),
  })),
  route(operations.initializeAgenticResearch, ({ store, user }) => ({
    id: openLaboratory(store, user.uid, 'research'),
  })),
  route(operations.getAgenticResearchConfig, () => RESEARCH_CONFIG),
  route(operations.getAgenticResearchConversations, ({ store, user, query }) =>
    listConversations(store, findLaboratory(store, user.uid, 'research') ?? '', query),
  ),
  route(operations.getAgenticResearchConversationMessages, ({ user, params, query, ...services }) =>
    readPage(services, params.conversationId, user.uid, query),
  ),
  route(operations.askAgenticResearch, ({ user, body, ...services }) => {
    for (const name of [body.researchModel, body.synthesisModel]) {
      if (!RESEARCH_CONFIG.availableModels.some(({ modelName }) => modelName === name)) {
        throw new ServiceError(422, 'AGENTIC_RESEARCH_MODEL_NOT_ACCESSIBLE')
      }
    }
    const depth = clamp(body.depth, RESEARCH_CONFIG.maxDepth)
    const breadth = clamp(body.breadth, RESEARCH_CONFIG.maxBreadth)
    return ask(services, user, 'research', {
      ...body,
      askFrom: body.researchModel,
      modelName: 'agentic-research',
      script: (received) => research({ ...body, depth, breadth }, received),
    })
  }),
]

interface Asked {
  trackingId: string
  prompt: string
  conversationId?: string
  attachments?: string[]
  askFrom: string
  modelName: string
  useWebSearch: boolean
  script: (received: ReceivedWithRun) => LaboratoryScript
}

function ask(services: Services, user: ServiceUser, kind: LaboratoryKind, asked: Asked) {
  const { store, realtime, answers } = services
  const { trackingId, askFrom, modelName } = asked
  const content = checkContent(asked.prompt)
  const contentParts = attach(services, user.uid, asked.attachments)
  if (isMarked(content, 'reject')) throw new ServiceError(422, 'QUESTION_REJECTED')
  if (isMarked(content, 'lost')) return loseQuestion(services)
  const parentId = openLaboratory(store, user.uid, kind)

  let conversation: ConversationRow
  if (asked.conversationId) {
    conversation = requireConversation(store, asked.conversationId, user.uid)
    if (conversation.parentId !== parentId) throw new ServiceError(404, 'CONVERSATION_NOT_FOUND')
    if (answers.has(conversation.id)) throw new ServiceError(409, 'CONVERSATION_IS_BUSY')
  } else {
    conversation = addConversation(store, {
      title: titleFrom(content),
      workspaceId: null,
      parentId,
      ownerId: user.uid,
    })
    const created = { conversation: toConversation(conversation), trackingId }
    realtime.tell([user.uid], 'conversation:created', created)
    renameConversation(services, conversation, conversation.title)
  }
  const written = { content, contentParts, askFrom, trackingId }
  const question = postMessage(services, conversation, user, written)
  const files = contentParts.flatMap((part) => ('filename' in part ? [part.filename ?? ''] : []))
  const script = withTrouble(content, asked.script({ webSearch: asked.useWebSearch, files }))
  beginAnswer(services, { conversation, question, modelName, asker: user, trackingId, script })
  recordUsage(store, user.uid, modelName, content.length * 3)
}

/** Page 1 holds the newest, oldest first inside a page. */
function readPage(
  { store, answers }: Services,
  conversationId: string,
  uid: string,
  query: Record<string, string>,
): LabMessagePage {
  const conversation = requireConversation(store, conversationId, uid)
  const { limit, offset } = pageOf(query, 20)
  const messages = allMessages(store, conversation.id)
  const end = messages.length - offset
  const page = end > 0 ? messages.slice(Math.max(end - limit, 0), end) : []
  return {
    messages: withRunningText(answers, conversation.id, page),
    totalPages: Math.ceil(messages.length / limit),
  }
}

const clamp = (value: number, limit: number) => Math.min(Math.max(Math.round(Number(value)) || 1, 1), limit)
