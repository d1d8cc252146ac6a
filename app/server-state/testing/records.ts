import type { AssistantMessage, Conversation, UserMessage } from '@api/records'
import { unstoredQuestion } from '../messages/unstoredQuestion'
import type { SendSnapshot } from '../sending/sendSnapshot'

const START = Date.parse('2026-01-01T10:00:00Z')

/** The time `count` minutes after the start. */
export const minute = (count: number) => new Date(START + count * 60_000).toISOString()

export const question = (fields: Partial<UserMessage> = {}): UserMessage =>
  unstoredQuestion({
    id: 'question',
    conversationId: 'conversation',
    content: 'Why is the sky blue?',
    createdAt: minute(0),
    updatedAt: minute(0),
    userId: 'sara',
    userName: 'Sara',
    askFrom: 'lark-2',
    ...fields,
  })

export function answer(fields: Partial<AssistantMessage> = {}): AssistantMessage {
  return {
    id: 'answer',
    conversationId: 'conversation',
    role: 'ASSISTANT',
    status: 'COMPLETED',
    content: 'Because air scatters blue light.',
    contentParts: [],
    tokenCount: null,
    createdAt: minute(1),
    updatedAt: minute(1),
    modelName: 'lark-2',
    replyTo: 'question',
    ...fields,
  }
}

export function conversation(fields: Partial<Conversation> = {}): Conversation {
  return {
    id: 'conversation',
    title: 'The sky',
    workspaceId: 'workspace',
    parentId: 'workspace',
    status: 'IDLE',
    isPinned: false,
    pinnedAt: null,
    createdAt: minute(0),
    updatedAt: minute(1),
    ...fields,
  }
}

export function snapshot(fields: Partial<SendSnapshot> = {}): SendSnapshot {
  return {
    kind: 'asking-ai',
    workspaceId: 'workspace',
    folderId: null,
    conversationId: 'conversation',
    content: 'Why is the sky blue?',
    attachmentIds: [],
    attachments: [],
    title: 'Why is the sky blue?',
    createdAt: minute(0),
    after: null,
    askFrom: 'lark-2',
    brainId: null,
    ...fields,
  }
}

export function permutations<Item>(items: readonly Item[]): Item[][] {
  if (items.length <= 1) return [[...items]]
  return items.flatMap((item, index) =>
    permutations(items.toSpliced(index, 1)).map((rest) => [item, ...rest]),
  )
}
