import { expect, test } from 'vitest'
import { type ConversationStanding, conversationReasons } from './conversationReasons'

const chat = { workspaceId: 'w', status: 'IDLE', isPinned: false } as const
const member = { isOwner: false, canManage: false }

test.each<[string, Partial<ConversationStanding>, Record<string, string | null>]>([
  ['the owner', {}, { share: null, pin: null, unpin: 'not-pinned', move: null, delete: null }],
  ['a new chat', { conversation: undefined }, { rename: 'no-chat', share: 'no-chat', unpin: 'no-chat' }],
  ['a member', member, { rename: null, share: 'owner-only', pin: 'admins-only', delete: 'admins-only' }],
  ['an admin', { isOwner: false }, { share: 'owner-only', delete: null }],
  ['a running answer', { conversation: { ...chat, status: 'STREAMING' } }, { share: 'chat-busy' }],
  ['a pinned chat', { conversation: { ...chat, isPinned: true } }, { pin: 'already-pinned', unpin: null }],
  ['no folders', { hasFolders: false }, { move: 'no-folders' }],
  [
    'the laboratory',
    { ...member, conversation: { ...chat, workspaceId: '' } },
    { share: 'chat-only', pin: null, delete: null },
  ],
])('%s', (_, standing, reasons) => {
  expect(
    conversationReasons({
      conversation: chat,
      isOwner: true,
      canManage: true,
      hasFolders: true,
      ...standing,
    }),
  ).toMatchObject(reasons)
})
