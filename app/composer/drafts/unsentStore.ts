import { effectScope, onScopeDispose, shallowRef, watch } from 'vue'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { whenIdle } from '@/foundation/loading/whenIdle'
import { useService } from '@/foundation/runtime/services'
import { singleton } from '@/foundation/runtime/singleton'
import { findCachedConversation } from '@/server-state/conversations/optimisticConversation'
import { createOutbox } from '@/server-state/sending/outbox'
import type { ConversationAdoption } from '@/server-state/sending/sendState'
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
import { takeFromClosed, windowId } from './thisWindow'
import { inherit, isDraft, type Place, renamePlace, type UnsentText } from './unsentText'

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
    show(own)
    for (const text of own) {
      if (isEmptyDraft(text)) outbox.delete(text.id)
      else outbox.put(text.id, text)
    }
  }

  /** The texts as all windows have written them. */
  function latest() {
    outbox.refresh()
    for (const flush of flushers) flush()
    return all.value
  }

  onUploadedLater(({ draftId, file, picked }) => {
    const text = all.value.find((each) => uploadsOf(each) === draftId)
    if (!text) return
    const files = [...text.files.filter(({ id }) => id !== file.id), file]
    files.sort((a, b) => picked.indexOf(a.id) - picked.indexOf(b.id))
    put([{ ...text, files, writtenAt: Date.now() }])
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
      put([{ ...draft, id, place, windowId, kept: 'lost', origin, writtenAt: Date.now() }])
    },
    /** The place has got another name. */
    move: (from: Place, { workspaceId, conversationId }: Place) =>
      put(renamePlace(latest(), from, { workspaceId, conversationId }, windowId)),
    /** New conversations, of the chat or a laboratory, have got their server-assigned ids. */
    adopt(adoptions: readonly ConversationAdoption[]) {
      const present = latest()
      const changes = adoptions.flatMap(({ provisionalConversationId, canonicalConversationId }) => {
        const from = { uid: owner, workspaceId: '', conversationId: provisionalConversationId }
        return renamePlace(present, from, { conversationId: canonicalConversationId }, windowId)
      })
      if (changes.length) put(changes)
    },
    /** What closed windows have left in a conversation becomes this window's. */
    async inherit(opened: Place, onTaken: () => void) {
      const left = () =>
        all.value.filter(
          ({ place, ...text }) =>
            isDraft(text) &&
            place.conversationId === opened.conversationId &&
            [opened.workspaceId, ''].includes(place.workspaceId),
        )
      const takeFrom = (owner: string) =>
        takeFromClosed(owner, () => {
          latest()
          for (const text of left()) if (text.windowId === owner) put([inherit(all.value, text, windowId)])
          onTaken()
        })
      await Promise.all([...new Set(left().map((text) => text.windowId))].map(takeFrom))
    },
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
