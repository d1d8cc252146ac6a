import {
  type Check,
  expect,
  listOf,
  number,
  optional,
  optionalText,
  readStrictly,
  record,
  text,
  textOrNull,
} from '@api/checks'
import { deviceStorage } from '@/foundation/preferences/storage'
import { EARLIER_DRAFTS_KEY } from '@/session/state/userDeparture'
import type { DraftDocument } from './draftContent'
import type { UnsentText } from './unsentText'

/** What the editor and the previews read. */
const node: Check<DraftDocument> = (raw) =>
  record({
    type: text,
    text: optionalText,
    attrs: optional(record({ id: textOrNull, label: textOrNull, company: textOrNull })),
    content: optional(listOf(node)),
  })(raw)

const earlierDraft = record({ v: expect<1>((raw) => raw === 1), json: node, text, updatedAt: number })

/** The person's drafts of the application before this one, as if a closed window had left them. */
export const earlierDrafts = (uid: string): UnsentText[] =>
  Object.entries(storedRecords()).flatMap(([key, raw]) => {
    const draft = readStrictly(earlierDraft, raw)
    const [owner, workspaceId, conversationId] = key.split(':')
    if (!draft || owner !== uid || !workspaceId || !conversationId) return []
    const { json, updatedAt: writtenAt } = draft
    const place = { uid, workspaceId, conversationId }
    // Windows that open together make the same record.
    return { id: `${key}:${writtenAt}`, place, windowId: 'earlier', json, files: [], writtenAt }
  })

function storedRecords(): object {
  try {
    return JSON.parse(deviceStorage.read(EARLIER_DRAFTS_KEY) ?? '') ?? {}
  } catch {
    return {}
  }
}
