import { whenIdle } from '@/foundation/loading/whenIdle'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import { useAuthState } from '@/session/state/useAuthState'
import { draftOfMessage } from './composerDrafts'
import { keepDraftsWithoutWorkspace, keepText, startDraftStore } from './draftStore'
import { findLostPlaces } from './findLostPlaces'
import { keepLostTexts } from './keepLostTexts'

let isStarted = false

/** Called by the first composer, since no other page needs the texts. */
export function startTexts() {
  if (isStarted) return
  isStarted = true
  startDraftStore()
  keepLostTexts()
  keepDraftsWithoutWorkspace()
  keepInterruptedMessages()
  whenIdle().then(findLostPlaces).catch(console.warn)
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
