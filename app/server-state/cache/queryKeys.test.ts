import { expect, test } from 'vitest'
import { brainQueryKeys, parseBrainQueryKey } from '../brain/brainQueryKeys'
import { conversationQueryKeys, parseConversationQueryKey } from '../conversations/conversationQueryKeys'
import { folderQueryKeys, parseFolderQueryKey } from '../folders/folderQueryKeys'
import { messageQueryKeys, parseMessageQueryKey } from '../messages/messageQueryKeys'
import { parseWorkspaceQueryKey, workspaceQueryKeys } from '../workspaces/workspaceQueryKeys'

const uid = 'u1'

test.each([
  [parseConversationQueryKey, conversationQueryKeys.sidebar(uid, 'w'), { kind: 'sidebar', workspaceId: 'w' }],
  [parseConversationQueryKey, conversationQueryKeys.folder(uid, 'f'), { kind: 'folder', folderId: 'f' }],
  [
    parseConversationQueryKey,
    conversationQueryKeys.search(uid, 'w', ''),
    { kind: 'search', workspaceId: 'w', keyword: '' },
  ],
  [
    parseConversationQueryKey,
    conversationQueryKeys.detail(uid, 'c'),
    { kind: 'detail', conversationId: 'c' },
  ],
  [
    parseMessageQueryKey,
    messageQueryKeys.history(uid, 'council', 'c'),
    { kind: 'history', workspaceId: 'council', conversationId: 'c' },
  ],
  [parseWorkspaceQueryKey, workspaceQueryKeys.list(uid), { kind: 'list' }],
  [parseWorkspaceQueryKey, workspaceQueryKeys.preview(uid, 'w'), { kind: 'preview', workspaceId: 'w' }],
  [parseFolderQueryKey, folderQueryKeys.list(uid, 'w'), { kind: 'list', workspaceId: 'w' }],
  [parseBrainQueryKey, brainQueryKeys.graph(uid, 'b'), { kind: 'graph', brainId: 'b' }],
  [
    parseBrainQueryKey,
    brainQueryKeys.entrySearch(uid, 'b', ''),
    { kind: 'entry-search', brainId: 'b', query: '' },
  ],
])('%o reads back what it was made of', (parse, key, info) => {
  expect(parse(key)).toEqual({ uid, ...info })
})

test('prefixes, foreign keys and keys without a user read as nothing', () => {
  expect(parseConversationQueryKey(conversationQueryKeys.lists(uid))).toBeNull()
  expect(parseConversationQueryKey(['conversation', '', 'detail', 'c'])).toBeNull()
  expect(parseConversationQueryKey(folderQueryKeys.list(uid, 'w'))).toBeNull()
  expect(parseMessageQueryKey(messageQueryKeys.workspaceHistories(uid, 'w'))).toBeNull()
  expect(parseWorkspaceQueryKey(['workspace', uid, 'detail'])).toBeNull()
  expect(parseBrainQueryKey(brainQueryKeys.entrySearches(uid, 'b'))).toBeNull()
  expect(parseBrainQueryKey(brainQueryKeys.lists(uid))).toBeNull()
})
