import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import { useAuthState } from '@/session/state/useAuthState'
import { draftOfMessage } from './composerDrafts'
import { keepText } from './draftStore'
import { findLostPlaces } from './findLostPlaces'
import { keepLostTexts } from './keepLostTexts'

/** Turns texts that have lost their place into kept texts, now and from now on. */
export async function startKeepingTexts() {
  keepLostTexts()
  keepInterruptedMessages()
  await findLostPlaces()
}

/** Unsent messages that earlier releases left when the page closed. */
function keepInterruptedMessages() {
  const key = 'ombrix:interrupted-messages'
  for (const storage of [tabStorage, deviceStorage]) {
    const { uid, unsent = [] } = JSON.parse(storage.read(key) ?? '{}')
    storage.write(key, null)
    if (uid !== useAuthState().uid.value) continue
    for (const { workspaceId, conversationId, attachments = [], ...message } of unsent)
      keepText({ uid, workspaceId, key: conversationId ?? '' }, draftOfMessage({ attachments, ...message }))
  }
}
