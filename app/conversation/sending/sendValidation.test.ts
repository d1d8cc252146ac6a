import { AUTO_MODELS } from '@api/automaticModels'
import type { ModelEntry } from '@api/records'
import { expect, test } from 'vitest'
import { type SendInput, type SubmittedMessage, validateSend } from './sendValidation'

const efforts = {
  id: 'o',
  name: 'reasoning.config',
  value: '{"efforts":["low","high"]}',
  createdAt: '',
  updatedAt: '',
}
const lark: ModelEntry = {
  id: 'lark',
  name: 'lark-2',
  displayName: 'Lark',
  description: '',
  options: [efforts],
}
const heron: ModelEntry = {
  ...lark,
  id: 'heron',
  name: 'heron-1',
  options: [],
  attachmentConstraints: {
    allowedMimeTypes: ['image/*'],
    maxFiles: 1,
    maxFileSizeBytes: 1000,
    requireSameMimeType: false,
  },
}
const mentionOf = (id: string) => ({ id, label: id, company: '' })
const picture = { id: 'a', name: 'a.png', mediaType: 'image/png', sizeBytes: 10, url: '' }

function validate(submission: Partial<SubmittedMessage> = {}, input: Partial<SendInput> = {}) {
  const result = validateSend({
    submission: {
      text: 'Hello',
      mentions: [],
      asking: true,
      attachments: [],
      brainId: 'brain',
      reasoningEffort: null,
      ...submission,
    },
    conversationId: 'conversation',
    conversationState: 'loaded',
    workspaceId: 'workspace',
    workspacesLoaded: true,
    folderId: null,
    selectedModel: lark,
    isModelKnown: true,
    availableModels: [...AUTO_MODELS, lark, heron],
    workspaceModelIds: [],
    accessFor: () => 'ok',
    titleFallback: 'New conversation',
    ...input,
  })
  return result.ok ? result.snapshot : result.code
}

const plain = { asking: false }
const toNew = { conversationId: null }

test.each<[string, Partial<SubmittedMessage>, Partial<SendInput>]>([
  ['empty-content', { text: ' \n ' }, {}],
  ['content-too-long', { text: 'a'.repeat(20_481) }, {}],
  ['conversation-unavailable', {}, { conversationState: 'loading' }],
  ['conversation-unavailable', {}, { isModelKnown: false }],
  ['conversation-unreadable', {}, { conversationState: 'failed' }],
  ['missing-workspace', {}, { workspaceId: undefined }],
  ['workspace-unavailable', {}, { workspaceId: undefined, workspacesLoaded: false }],
  ['conversation-required', plain, toNew],
  ['attachments-invalid', { ...plain, attachments: [picture] }, { selectedModel: heron }],
  ['workspace-unavailable', { mentions: [mentionOf('unknown')] }, { workspaceModelIds: null }],
  ['model-unavailable', { mentions: [mentionOf('unknown')] }, {}],
  ['model-not-allowed', {}, { workspaceModelIds: ['heron'] }],
  ['model-access-loading', {}, { accessFor: () => 'loading' }],
  ['model-inaccessible', {}, { accessFor: () => 'inaccessible' }],
  ['attachments-invalid', { attachments: [picture] }, { accessFor: () => 'loading' }],
  ['attachments-invalid', { attachments: [picture, picture] }, { selectedModel: heron }],
])('%s', (code, submission, input) => {
  expect(validate(submission, input)).toBe(code)
})

test('a plain message goes to the members, with nothing for a model', () => {
  expect(validate({ ...plain, text: `  ${'a'.repeat(20_480)}  ` })).toMatchObject({
    kind: 'message',
    content: 'a'.repeat(20_480),
    askFrom: null,
    brainId: null,
  })
})

test('a new conversation takes its Brain along', () => {
  expect(validate({}, toNew)).toMatchObject({ kind: 'asking-ai', askFrom: 'lark-2', brainId: 'brain' })
  expect(validate()).toMatchObject({ kind: 'asking-ai', brainId: null })
})

test('the mentioned model answers, with its files and an effort that it knows', () => {
  const mention = { mentions: [mentionOf('heron')], attachments: [picture], reasoningEffort: 'medium' }
  const snapshot = validate(mention)
  expect(snapshot).toMatchObject({ askFrom: 'heron-1', attachmentIds: ['a'], attachments: [{ url: '' }] })
  expect(snapshot).not.toHaveProperty('reasoning')
  expect(validate({ reasoningEffort: 'medium' })).toMatchObject({ reasoning: 'low' })
})

test('an allow-list never refuses the automatic models', () => {
  expect(validate({}, { selectedModel: AUTO_MODELS[0], workspaceModelIds: ['heron'] })).toMatchObject({
    askFrom: 'AUTO',
  })
})
