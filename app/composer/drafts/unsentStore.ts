import { effectScope, onScopeDispose, shallowRef, watch } from 'vue'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { whenIdle } from '@/foundation/loading/whenIdle'
import { useService } from '@/foundation/runtime/services'
import { singleton } from '@/foundation/runtime/singleton'
import { findCachedConversation } from '@/server-state/conversations/optimisticConversation'
import { createOutbox } from '@/server-state/sending/outbox'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { readLastConfirmedUid } from '@/session/state/optimisticIdentity'
import { useAuthState } from '@/session/state/useAuthState'
import { onOwnerChange } from '@/session/state/userDeparture'
import {
  dropUploads,
  moveUploads,
  onUploadedLater,
  startNotingUploads,
  uploadingDrafts,
} from '../attachments/draftUploads'
import { type Draft, isEmptyDraft } from './draftContent'
import { windows } from './thisWindow'
import { type Place, renamePlace, storedText, type UnsentText } from './unsentText'

/** The person's drafts, corrections, queued questions and kept texts. */
export const useUnsentTexts = () => singleton('unsent-texts', () => effectScope(true).run(createStore)!)

/** By it, a text's uploads go on while it isn't open. */
export const uploadsOf = ({ id, place }: Pick<UnsentText, 'id' | 'place'>) => `${place.uid}:${id}`

function createStore() {
  const { uid } = useAuthState()
  /** The newest first. */
  const all = shallowRef<readonly UnsentText[]>([])
  /** Write what has just been typed. */
  const flushers = new Set<() => void>()
  /** Names of the workspaces seen so far, to say where a text stood when one is gone. */
  const workspaceNames = new Map<string, string>()
  let owner = ''

  const find = (id: string) => all.value.find((text) => text.id === id)
  const isUploading = (text: UnsentText) => uploadingDrafts().includes(uploadsOf(text))

  function show(changed: readonly UnsentText[]) {
    const others = all.value.filter(({ id }) => !changed.some((text) => text.id === id))
    const present = changed.filter((text) => !isEmptyDraft(text) || isUploading(text))
    all.value = [...present, ...others].sort((a, b) => b.writtenAt - a.writtenAt)
  }
  const outbox = createOutbox<UnsentText>('text', {
    needs: storedText,
    show: (text) => show([text]),
    hide(id) {
      all.value = all.value.filter((text) => text.id !== id)
    },
  })

  function open(uid: string) {
    if (uid === owner) return
    owner = uid
    all.value = []
    outbox.open(uid)
  }
  // After an expired session, texts are kept for whoever was here last.
  watch(uid, (uid) => open(uid || readLastConfirmedUid() || owner), { immediate: true, flush: 'sync' })
  onOwnerChange((uid) => {
    if (uid) return
    workspaceNames.clear()
    open('')
  })

  /** Stores texts, but no others' and no empty ones. */
  function put(changed: readonly UnsentText[]) {
    const own = changed
      .filter(({ place }) => place.uid === owner)
      .map((text) => (text.kept && !text.origin ? { ...text, origin: originOf(text.place) } : text))
    for (const text of own) {
      if (isEmptyDraft(text)) outbox.delete(text.id)
      else outbox.put(text.id, text)
    }
    // Last, since whoever follows the texts may move them on at once.
    show(own)
  }

  /** The texts as all windows have written them. */
  function latest() {
    outbox.refresh()
    for (const flush of flushers) flush()
    return all.value
  }

  /** The place has got another name. */
  function move(from: Place, name: Partial<Pick<Place, 'workspaceId' | 'conversationId'>>) {
    put(renamePlace(latest(), from, name, windows.value))
  }

  const { conversationAdoptions } = useMessageSendOperations()
  watch(
    [conversationAdoptions, all],
    ([adoptions]) => {
      for (const { provisionalConversationId, canonicalConversationId: conversationId } of adoptions) {
        const from = { uid: owner, workspaceId: '', conversationId: provisionalConversationId }
        if (all.value.some(({ place }) => place.conversationId === from.conversationId))
          move(from, { conversationId })
      }
    },
    { immediate: true, flush: 'sync' },
  )

  onUploadedLater(({ draftId, file, picked }) => {
    const text = all.value.find((each) => uploadsOf(each) === draftId)
    if (!text) return
    const files = [...text.files.filter(({ id }) => id !== file.id), file]
    files.sort((a, b) => picked.indexOf(a.id) - picked.indexOf(b.id))
    put([{ ...text, files, writtenAt: Math.max(Date.now(), text.writtenAt + 1) }])
  })
  startNotingUploads()
  // It also finds what was lost before it has loaded.
  whenIdle()
    .then(() => loadWithRetry(() => import('./lostPlaces')))
    .then(({ followLostPlaces }) => followLostPlaces())
    .catch(console.warn)

  function originOf({ uid, workspaceId, conversationId }: Place, title?: string) {
    const cached = findCachedConversation(useService('$queryClient'), uid, conversationId)
    return [workspaceNames.get(workspaceId), title ?? cached?.title].filter((name) => name !== undefined)
  }

  return {
    all,
    find,
    put,
    refresh: outbox.refresh,
    isUploading,
    /** Call for another text that goes on with the first one's uploads. */
    moveUploads: (from: UnsentText, to: UnsentText) => moveUploads(uploadsOf(from), uploadsOf(to)),
    /** For what its writer has deleted. */
    remove(isGone: (text: UnsentText) => boolean) {
      const gone = latest().filter(isGone)
      all.value = all.value.filter((text) => !gone.includes(text))
      for (const { id } of gone) outbox.delete(id)
      dropUploads((draftId) => gone.some((text) => uploadsOf(text) === draftId))
    },
    /** The texts' places are gone. They are kept; an open one stays in its composer. */
    lose(isLost: (text: UnsentText) => boolean, title?: string) {
      const lost = latest().filter((text) => !text.kept && isLost(text))
      const isNowKept = { queued: undefined, kept: 'lost' as const }
      put(lost.map((text) => ({ ...text, ...isNowKept, origin: originOf(text.place, title) })))
    },
    /** Keeps a text that stood elsewhere than in a composer. By its id, several windows keep it once. */
    keep(id: string, place: Place, draft: Draft, title?: string) {
      const origin = originOf(place, title)
      put([{ ...draft, id, place, windowId: windows.value[0], kept: 'lost', origin, writtenAt: Date.now() }])
    },
    move,
    rememberWorkspaceNames(workspaces: readonly { id: string; name: string }[]) {
      for (const { id, name } of workspaces) workspaceNames.set(id, name)
    },
    /** Registers an open composer. */
    beforeChanges(flush: () => void) {
      flushers.add(flush)
      onScopeDispose(() => flushers.delete(flush))
    },
  }
}
