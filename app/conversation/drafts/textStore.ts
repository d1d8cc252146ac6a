import { computed, effectScope, onScopeDispose, shallowRef, watch } from 'vue'
import {
  dropUploads,
  moveUploads,
  onUploadedLater,
  startNotingUploads,
  uploadingDrafts,
} from '@/composer/attachments/draftUploads'
import { useService } from '@/foundation/runtime/services'
import { singleton } from '@/foundation/runtime/singleton'
import { findCachedConversation } from '@/server-state/conversations/optimisticConversation'
import { createOutbox } from '@/server-state/sending/outbox'
import type { ConversationAdoption } from '@/server-state/sending/sendState'
import { readLastConfirmedUid } from '@/session/state/optimisticIdentity'
import { useAuthState } from '@/session/state/useAuthState'
import { onOwnerChange } from '@/session/state/userDeparture'
import { type Draft, draftPreview, isEmptyDraft } from './composerDrafts'
import { inherit, isDraft, moveTexts, type StoredText, type TextPlace, textAt } from './storedTexts'
import { takeFromClosed, windowId } from './thisWindow'

/** The person's unsent texts: drafts, corrections and kept ones. */
export const useTexts = () => singleton('texts', () => effectScope(true).run(createTextStore)!)

/** By it, a text's uploads go on while it isn't open. */
export const uploadsOf = ({ id, place }: Pick<StoredText, 'id' | 'place'>) => `${place.uid}:${id}`

function createTextStore() {
  const { uid } = useAuthState()
  /** The newest first. */
  const texts = shallowRef<readonly StoredText[]>([])
  /** Write what has just been typed. */
  const flushers = new Set<() => void>()
  /** Names of the workspaces seen so far, to say where a text stood when one is gone. */
  const workspaceNames = new Map<string, string>()
  let owner = ''

  const find = (id: string) => texts.value.find((text) => text.id === id)
  const isUploading = (text: StoredText) => uploadingDrafts().includes(uploadsOf(text))

  function show(changed: readonly StoredText[]) {
    const others = texts.value.filter(({ id }) => !changed.some((text) => text.id === id))
    const present = changed.filter((text) => !isEmptyDraft(text) || isUploading(text))
    texts.value = [...present, ...others].sort((a, b) => b.writtenAt - a.writtenAt)
  }
  const outbox = createOutbox<StoredText>('text', {
    show: (text) => show([text]),
    hide(id) {
      texts.value = texts.value.filter((text) => text.id !== id)
    },
  })

  function open(uid: string) {
    if (uid === owner) return
    owner = uid
    texts.value = []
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
  function put(changed: readonly StoredText[]) {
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
    return texts.value
  }

  onUploadedLater(({ draftId, file, picked }) => {
    const text = texts.value.find((each) => uploadsOf(each) === draftId)
    if (!text) return
    const files = [...text.files.filter(({ id }) => id !== file.id), file]
    files.sort((a, b) => picked.indexOf(a.id) - picked.indexOf(b.id))
    put([{ ...text, files, writtenAt: Date.now() }])
  })
  startNotingUploads()

  function originOf({ uid, workspaceId, conversationId }: TextPlace, title?: string) {
    const cached = findCachedConversation(useService('$queryClient'), uid, conversationId)
    return [workspaceNames.get(workspaceId), title ?? cached?.title].filter((name) => name !== undefined)
  }

  return {
    texts,
    find,
    put,
    refresh: outbox.refresh,
    isUploading,
    /** Call for another text that goes on with the first one's uploads. */
    moveUploads: (from: StoredText, to: StoredText) => moveUploads(uploadsOf(from), uploadsOf(to)),
    /** For what its writer has deleted. */
    remove(isGone: (text: StoredText) => boolean) {
      const gone = latest().filter(isGone)
      texts.value = texts.value.filter((text) => !gone.includes(text))
      for (const { id } of gone) outbox.delete(id)
      dropUploads((draftId) => gone.some((text) => uploadsOf(text) === draftId))
    },
    /** The texts' places are gone. They are kept; an open one stays in its composer. */
    lose(isLost: (text: StoredText) => boolean, title?: string) {
      const lost = latest().filter((text) => !text.kept && isLost(text))
      const isNowKept = { queued: undefined, kept: 'lost' as const }
      put(lost.map((text) => ({ ...text, ...isNowKept, origin: originOf(text.place, title) })))
    },
    /** Keeps a text that stood elsewhere than in a composer. By its id, several windows keep it once. */
    keep(id: string, place: TextPlace, draft: Draft, title?: string) {
      const origin = originOf(place, title)
      put([{ ...draft, id, place, windowId, kept: 'lost', origin, writtenAt: Date.now() }])
    },
    /** The place has got another name. */
    move: (from: TextPlace, { workspaceId, conversationId }: TextPlace) =>
      put(moveTexts(latest(), from, { workspaceId, conversationId }, windowId)),
    /** New conversations, of the chat or a laboratory, have got their server-assigned ids. */
    adopt(adoptions: readonly ConversationAdoption[]) {
      const all = latest()
      const changes = adoptions.flatMap(({ provisionalConversationId, canonicalConversationId }) => {
        const from = { uid: owner, workspaceId: '', conversationId: provisionalConversationId }
        return moveTexts(all, from, { conversationId: canonicalConversationId }, windowId)
      })
      if (changes.length) put(changes)
    },
    /** What closed windows have left in a conversation becomes this window's. */
    async inherit(opened: TextPlace, onTaken: () => void) {
      const left = () =>
        texts.value.filter(
          ({ place, ...text }) =>
            isDraft(text) &&
            place.conversationId === opened.conversationId &&
            [opened.workspaceId, ''].includes(place.workspaceId),
        )
      const takeFrom = (owner: string) =>
        takeFromClosed(owner, () => {
          latest()
          for (const text of left()) if (text.windowId === owner) put([inherit(texts.value, text, windowId)])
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

/** The signed-in user's drafts, by conversation. */
export function useDraftTexts() {
  const { texts } = useTexts()
  const previews = computed(() => {
    const places = texts.value.map(({ place }) => place)
    return new Map(
      places.map((place) => {
        const text = textAt(texts.value, { ...place, messageId: undefined }, windowId)
        return [place.conversationId, text?.json ? draftPreview(text.json) : undefined]
      }),
    )
  })
  return (conversationId: string) => previews.value.get(conversationId)
}
