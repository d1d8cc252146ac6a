import { deviceStorage } from '@/foundation/preferences/storage'
import { UNSENT_PREFIX } from '@/session/state/userDeparture'
import type { UnsentText } from './unsentText'

const EARLIER_DRAFTS_KEY = 'ombrix:composer-drafts'

type EarlierDraft = Pick<UnsentText, 'json'> & { updatedAt: number }

/** Stores the drafts of the application before this one as if a closed window had left them. */
export function takeOverEarlierDrafts() {
  try {
    const drafts: Record<string, EarlierDraft | null> = JSON.parse(
      deviceStorage.read(EARLIER_DRAFTS_KEY) ?? '{}',
    )
    const unstored = Object.entries(drafts).filter(([key, draft]) => draft?.json && !store(key, draft))
    // What doesn't fit into a full storage waits there for the next start.
    const rest = unstored.length ? JSON.stringify(Object.fromEntries(unstored)) : null
    deviceStorage.write(EARLIER_DRAFTS_KEY, rest)
  } catch (error) {
    console.warn(error)
  }
}

function store(key: string, { json, updatedAt: writtenAt }: EarlierDraft) {
  const [uid = '', workspaceId = '', conversationId = ''] = key.split(':')
  const place = { uid, workspaceId, conversationId }
  const id = `${key}:${writtenAt}`
  const text: UnsentText = { id, place, windowId: 'earlier', json, files: [], writtenAt }
  const textKey = `${UNSENT_PREFIX}${uid}:text:${id}`
  // A window in which that application is still open may store its drafts again.
  return deviceStorage.read(textKey) !== null || deviceStorage.write(textKey, JSON.stringify(text))
}
