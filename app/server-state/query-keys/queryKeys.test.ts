import { expect, test } from 'vitest'
import { brainQueryKeys, parseBrainQueryKey } from './brainQueryKeys'
import { conversationQueryKeys, parseConversationQueryKey } from './conversationQueryKeys'
import { folderQueryKeys, parseFolderQueryKey } from './folderQueryKeys'
import { messageQueryKeys, parseMessageQueryKey } from './messageQueryKeys'
import { parseWorkspaceQueryKey, workspaceQueryKeys } from './workspaceQueryKeys'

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

/** Without an entry in its parser, a key's query reports no lost access. */
const PREFIXES = ['workspaceHistories', 'entrySearches']
const MAKERS = [
  { keys: brainQueryKeys, parse: parseBrainQueryKey },
  { keys: conversationQueryKeys, parse: parseConversationQueryKey },
  { keys: folderQueryKeys, parse: parseFolderQueryKey },
  { keys: messageQueryKeys, parse: parseMessageQueryKey },
  { keys: workspaceQueryKeys, parse: parseWorkspaceQueryKey },
].flatMap(({ keys, parse }) =>
  Object.entries<unknown>(keys).flatMap(([name, make]) =>
    typeof make === 'function' && make.length > 1 && !PREFIXES.includes(name) ? [{ name, make, parse }] : [],
  ),
)
test.each(MAKERS)('the key of $name is known to its parser', ({ make, parse }) => {
  expect(parse(make(uid, 'a', 'b'))).toMatchObject({ uid })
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
