import { deviceStorage } from '@/foundation/preferences/storage'
import { UNSENT_PREFIX } from '@/session/state/userDeparture'
import type { UnsentText } from './unsentText'

const EARLIER_DRAFTS_KEY = 'ombrix:composer-drafts'

type EarlierDraft = Pick<UnsentText, 'json'> & { updatedAt: number }

/** Stores the drafts of the application before this one as if a closed window had left them. */
export function takeOverEarlierDrafts() {
  const stored = deviceStorage.read(EARLIER_DRAFTS_KEY)
  if (!stored) return
  // Deleted first, since a full storage has no room for both.
  deviceStorage.write(EARLIER_DRAFTS_KEY, null)
  try {
    for (const [key, draft] of Object.entries<EarlierDraft | null>(JSON.parse(stored))) {
      if (!draft?.json) continue
      const { json, updatedAt: writtenAt } = draft
      const [uid = '', workspaceId = '', conversationId = ''] = key.split(':')
      const place = { uid, workspaceId, conversationId }
      const id = `${key}:${writtenAt}`
      const text: UnsentText = { id, place, windowId: 'earlier', json, files: [], writtenAt }
      const textKey = `${UNSENT_PREFIX}${uid}:text:${id}`
      // A window in which that application is still open may store its drafts again.
      if (!deviceStorage.read(textKey)) deviceStorage.write(textKey, JSON.stringify(text))
    }
  } catch (error) {
    console.warn(error)
  }
}
