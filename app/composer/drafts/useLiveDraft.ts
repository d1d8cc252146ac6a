import { useDebounceFn, useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { isOwnDeletion } from '@/server-state/access/ownDeletions'
import { isProvisionalConversationId, isSameConversation } from '@/server-state/conversations/conversationIds'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import { type Draft, isEmptyDraft } from './draftContent'
import { windowId } from './thisWindow'
import { uploadsOf, useUnsentTexts } from './unsentStore'
import {
  isSamePlace,
  isTaken,
  NEW_CHAT,
  type Place,
  putInto,
  rewrite,
  textAt,
  type UnsentText,
} from './unsentText'
import { usePagePlace } from './usePagePlace'

export type LiveDraft = ReturnType<typeof useLiveDraft>

const isAdoptedPair = (from: string, to: string) =>
  isProvisionalConversationId(from) && isSameConversation(from, to)

const EMPTY: Draft = { json: null, files: [] }

const isVisible = () => document.visibilityState === 'visible'

/** The places whose next text is for the members, until the page closes. */
const commentPlaces = new Set<string>()
const nameOf = ({ uid, conversationId, messageId }: Place) => [uid, conversationId, messageId].join()
const emptyDraftAt = (at: Place) => (commentPlaces.has(nameOf(at)) ? { ...EMPTY, isComment: true } : EMPTY)

const newText = (place: Place, draft: Draft): UnsentText => ({
  ...draft,
  id: crypto.randomUUID(),
  place,
  windowId,
  writtenAt: 0,
})

/**
 * The text in a page's composer, saved and restored with its place: a conversation, a new one, or a sent
 * question that is being corrected. If the place is gone, the text stays and can't be sent until it is used
 * in the new one.
 */
export function useLiveDraft(laboratory?: string) {
  const store = useUnsentTexts()
  const pagePlace = usePagePlace(laboratory)
  const { data: workspaces } = useWorkspaceListQuery()
  watch(workspaces, (list) => list && store.rememberWorkspaceNames(list), { immediate: true })

  const live = shallowRef(EMPTY)
  /** The content before its writer changed it. */
  let shown = EMPTY
  /** The content as last read or written. */
  let saved = EMPTY
  /** The text in the composer as last read or written. */
  const text = shallowRef<UnsentText>()
  const isPlaceGone = computed(() => text.value?.kept === 'lost')

  const isLostWorkspace = (workspaceId: string) =>
    !!workspaces.value &&
    !laboratory &&
    !workspaces.value.some(({ id }) => id === workspaceId) &&
    !isOwnDeletion(workspaceId)

  function show(next: UnsentText) {
    text.value = next
    const { json, files, isComment, questionTime } = next
    // A new array tells the composer that it shows another draft's files.
    shown = { json, files: [...files], isComment, questionTime }
    saved = shown
    live.value = shown
  }

  function flush() {
    const seen = text.value
    // An upload that ends later adds its file to what is stored.
    if (!seen || (live.value === saved && !store.isUploading(seen))) return
    store.refresh()
    const next = rewrite({ seen, content: live.value, stored: store.find(seen.id), windowId })
    if (next.id !== seen.id) store.moveUploads(seen, next)
    saved = live.value
    text.value = next
    store.put([next])
  }
  store.beforeChanges(flush)

  /** Shows the text that belongs there. The present one stays in its place. */
  function open(at: Place, unwritten: Draft = emptyDraftAt(at)) {
    flush()
    if (text.value && !text.value.kept && isSamePlace(text.value.place, at)) {
      text.value = { ...text.value, place: at }
    } else {
      show(textAt(store.all.value, at, windowId) ?? newText(at, unwritten))
    }
  }

  /** Puts a text into the page's composer, or lets the present one stand there. What stands there is kept. */
  function take(next = text.value) {
    if (!pagePlace.value || !next) return
    open(pagePlace.value)
    const current = store.find(next.id) ?? next
    const changes = putInto(store.all.value, current, pagePlace.value, windowId)
    show(changes[0]!)
    store.put(changes)
  }

  /** Follows what other windows do with the text, or what happens to its place. */
  function follow() {
    const seen = text.value
    const stored = seen && store.find(seen.id)
    if (!seen || stored === seen) return
    const isTouched = live.value !== saved
    if (isTaken(seen, stored, windowId)) {
      // What is being written stays, and becomes another text.
      if (isTouched) return
      text.value = undefined
      open(seen.kept && pagePlace.value ? pagePlace.value : seen.place)
    } else if (stored && !isTouched && stored.writtenAt > seen.writtenAt) {
      show(stored)
    } else if (stored) {
      const { place, kept, origin } = stored
      text.value = { ...seen, place, kept, origin }
      // Another window has changed an older version.
      if (stored.writtenAt < seen.writtenAt) store.put([text.value])
    }
  }
  watch(store.all, follow, { flush: 'sync' })

  watch(
    pagePlace,
    (next, previous) => {
      if (!next) return
      // Typed before the place was known.
      if (!previous && !isEmptyDraft(live.value)) return take(newText(next, live.value))
      if (previous?.uid === next.uid) {
        const [from, to] = [previous.conversationId, next.conversationId]
        // A workspace may be known late. For a new chat, another one is another place.
        const isSamePage = from === to && (to !== NEW_CHAT || !previous.workspaceId)
        if (isSamePage || isAdoptedPair(from, to)) store.move(previous, next)
        if (from === NEW_CHAT && isLostWorkspace(previous.workspaceId))
          store.lose(({ place }) => isSamePlace(place, previous))
        // The page leaves a lost place by itself. The text stays in front of its writer.
        if (isPlaceGone.value && to === NEW_CHAT) return
      }
      open(next)
    },
    { immediate: true },
  )

  const takeovers = shallowRef(0)
  /** Shows what a closed window has left. Of several restored ones only the visible window does so. */
  function takeOver() {
    if (!pagePlace.value || !isVisible()) return
    const showTaken = () => {
      const { place } = text.value ?? {}
      const left =
        place && live.value === saved && isEmptyDraft(saved) && textAt(store.all.value, place, windowId)
      if (left) show(left)
      takeovers.value++
    }
    store.inherit(pagePlace.value, showTaken).catch(console.warn)
  }
  watch(
    pagePlace,
    (next, previous) => {
      if (!next || !previous || !isAdoptedPair(previous.conversationId, next.conversationId)) takeOver()
    },
    { immediate: true },
  )

  const flushLater = useDebounceFn(flush, 400, { maxWait: 2000 })
  watch(live, (draft) => {
    if (text.value) commentPlaces[draft.isComment ? 'add' : 'delete'](nameOf(text.value.place))
    if (!isEmptyDraft(draft)) return void flushLater()
    // Written at once, so that a sent text doesn't come back after a reload.
    flush()
    if (isPlaceGone.value && pagePlace.value) open(pagePlace.value)
  })
  useEventListener(document, 'visibilitychange', () => {
    // The window from which one comes may only be reloading.
    if (isVisible()) setTimeout(takeOver, 5000)
    else flush()
  })
  useEventListener(window, 'pagehide', flush)
  onScopeDispose(flush)

  // "New chat" in a new chat doesn't change the page.
  onRepeatedNavigation((to) => {
    if (!to.params.id && isPlaceGone.value && pagePlace.value) open(pagePlace.value)
  })

  const part = <Name extends 'json' | 'files'>(name: Name) =>
    computed<Draft[Name]>({
      get: () => live.value[name],
      set(value) {
        live.value = { ...live.value, [name]: value }
      },
    })

  return {
    liveDraft: part('json'),
    liveFiles: part('files'),
    isAsking: computed({
      get: () => !live.value.isComment,
      set(isAsking) {
        live.value = { ...live.value, isComment: !isAsking }
      },
    }),
    text,
    draftId: computed(() => text.value && uploadsOf(text.value)),
    ready: computed(() => !!pagePlace.value?.workspaceId),
    /** The text may not be sent before its writer uses it in the page's new place. */
    isPlaceGone,
    take,
    /** While false, no other text may take the composer by itself. */
    isUntouched: () => live.value === shown,
    /** The sent question whose correction stands in the composer. */
    correctedMessageId: computed(
      () => (text.value && !text.value.kept && text.value.place.messageId) || null,
    ),
    /** Changes when texts of closed windows have come, which may be corrections. */
    takeovers,
    /** The corrections that wait in the conversation, except other windows', the latest first. */
    corrections: computed(() =>
      store.all.value.filter(
        ({ place, kept, ...other }) =>
          !kept &&
          other.windowId === windowId &&
          place.messageId &&
          place.conversationId === pagePlace.value?.conversationId,
      ),
    ),
    put(draft: Draft): boolean {
      if (pagePlace.value) take(newText(pagePlace.value, draft))
      return !!pagePlace.value
    },
    /** Opens the correction of a sent question, which begins with the question itself. */
    openCorrection(messageId: string, question: Draft) {
      if (pagePlace.value) open({ ...pagePlace.value, messageId }, question)
    },
    /** The correction waits with its question, unless it is deleted. */
    closeCorrection({ isDeleted = false } = {}) {
      if (!text.value || !pagePlace.value || isPlaceGone.value) return
      const { id, place } = text.value
      open(pagePlace.value)
      if (isDeleted && place.messageId) store.remove((other) => other.id === id)
    },
  }
}
