import { useDebounceFn, useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { isOwnDeletion } from '@/server-state/removal/ownDeletions'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import { type Draft, isEmptyDraft } from './draftContent'
import { standInFor, windows } from './thisWindow'
import { uploadsOf, useUnsentTexts } from './unsentStore'
import {
  isSamePlace,
  isTaken,
  listedAt,
  NEW_CHAT,
  type Place,
  putInto,
  rewrite,
  textAt,
  type UnsentText,
} from './unsentText'
import { usePagePlace } from './usePagePlace'

export type LiveDraft = ReturnType<typeof useLiveDraft>

/** In milliseconds: what a crash may cost. */
const AUTOSAVE = { afterPause: 400, atLatest: 2_000 }

const EMPTY: Draft = { json: null, files: [] }

const isVisible = () => document.visibilityState === 'visible'

/** The places whose next text is for the members, until the page closes. */
const commentPlaces = new Set<string>()
const nameOf = ({ uid, conversationId, messageId }: Place) => [uid, conversationId, messageId].join()
const emptyDraftAt = (at: Place) => (commentPlaces.has(nameOf(at)) ? { ...EMPTY, isComment: true } : EMPTY)

const newText = (place: Place, draft: Draft, writtenAt: number): UnsentText => ({
  ...draft,
  id: crypto.randomUUID(),
  place,
  windowId: windows.value[0],
  writtenAt,
})

/**
 * The text in a page's composer, saved and restored with its place: a conversation, a new one, or a sent
 * question that is being corrected. If the place is gone, the text stays and can't be sent until it is used
 * in the new one. `laboratory` is the name of the page's.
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
    !laboratory &&
    workspaceId !== '' &&
    workspaces.value?.every(({ id }) => id !== workspaceId) &&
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
    if (!seen) return
    // An upload that ends later adds its file to what is stored.
    const needsRecord = store.isUploading(seen) && !store.find(seen.id)
    if (live.value === saved && !needsRecord) return
    store.refresh()
    const next = rewrite({
      seen,
      content: live.value,
      stored: store.find(seen.id),
      windows: windows.value,
    })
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
      show(textAt(store.all.value, at, windows.value) ?? newText(at, unwritten, 0))
    }
  }

  /** Puts a text into the page's composer, or lets the present one stand there. What stands there is kept. */
  function take(next = text.value) {
    if (!pagePlace.value || !next) return
    open(pagePlace.value)
    const current = store.find(next.id) ?? next
    const changes = putInto(store.all.value, current, pagePlace.value, windows.value)
    show(changes[0]!)
    store.put(changes)
  }

  function reopen(at: Place) {
    text.value = undefined
    open(at)
  }

  /** Follows what other windows do with the text, or what happens to its place. */
  function follow() {
    const seen = text.value
    if (!seen) return
    const stored = store.find(seen.id)
    const isTouched = live.value !== saved
    if (isTaken(seen, stored, windows.value)) {
      // What is being written stays, and becomes another text.
      if (!isTouched) reopen(seen.kept && pagePlace.value ? pagePlace.value : seen.place)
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
    windows,
    () => {
      const isFree = live.value === saved && isEmptyDraft(saved)
      if (text.value && isFree) reopen(text.value.place)
      else follow()
    },
    { flush: 'sync' },
  )

  watch(
    pagePlace,
    (next, previous) => {
      if (!next) return
      // Typed before the place was known.
      if (!previous && !isEmptyDraft(live.value)) return take(newText(next, live.value, Date.now()))
      const [from, to] = [previous?.conversationId, next.conversationId]
      // A workspace may be known late.
      if (to === NEW_CHAT) store.move({ ...next, workspaceId: '' }, next)
      else if (from === to) store.move(previous!, next)
      if (previous?.uid === next.uid) {
        if (from === NEW_CHAT && isLostWorkspace(previous.workspaceId))
          store.lose(({ place }) => isSamePlace(place, previous))
        // The page leaves a lost place by itself. The text stays in front of its writer.
        if (isPlaceGone.value && to === NEW_CHAT) return
      }
      open(next)
    },
    { immediate: true },
  )

  /** Of several restored windows, only the visible one shows what closed ones have left. */
  function standIn() {
    if (isVisible()) standInFor(store.all.value.map(({ windowId }) => windowId))
  }
  watch(pagePlace, standIn, { immediate: true })

  const flushLater = useDebounceFn(flush, AUTOSAVE.afterPause, { maxWait: AUTOSAVE.atLatest })
  watch(live, (draft) => {
    if (text.value) commentPlaces[draft.isComment ? 'add' : 'delete'](nameOf(text.value.place))
    if (!isEmptyDraft(draft)) return void flushLater()
    // Written at once, so that a sent text doesn't come back after a reload.
    flush()
    if (isPlaceGone.value && pagePlace.value) open(pagePlace.value)
  })
  useEventListener(document, 'visibilitychange', () => (isVisible() ? standIn() : flush()))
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
    draftId: computed(() => text.value && uploadsOf(text.value)),
    /** The text may not be sent before its writer uses it in the page's new place. */
    isPlaceGone,
    take,
    /** While false, no other text may take the composer by itself. */
    isUntouched: () => live.value === shown,
    /** The sent question whose correction stands in the composer. */
    correctedMessageId: computed(
      () => (text.value && !text.value.kept && text.value.place.messageId) || null,
    ),
    /** The texts that wait beside the composer. */
    listed: computed(() =>
      pagePlace.value && text.value
        ? listedAt(store.all.value, pagePlace.value, text.value, windows.value)
        : [],
    ),
    /** The corrections that wait in the conversation, except other windows', the latest first. */
    corrections: computed(() =>
      store.all.value.filter(
        ({ place, kept, windowId }) =>
          !kept &&
          windows.value.includes(windowId) &&
          place.messageId &&
          place.conversationId === pagePlace.value?.conversationId,
      ),
    ),
    put(draft: Draft): boolean {
      if (pagePlace.value) take(newText(pagePlace.value, draft, Date.now()))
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
