import { useDebounceFn, useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { isOwnDeletion } from '@/server-state/access/ownDeletions'
import { isProvisionalConversationId, isSameConversation } from '@/server-state/conversations/conversationIds'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import {
  correctionKey,
  type Draft,
  type DraftPlace,
  isEmptyDraft,
  isKept,
  isSameDraft,
  isSamePlace,
  LABORATORY,
  lostPlaceOf,
  NEW_CHAT_DRAFT,
  recordKeyOf,
} from './composerDrafts'
import {
  correctionsIn,
  deleteDrafts,
  draftTime,
  followLostDraft,
  hasUploads,
  keepDraft,
  keepLostDrafts,
  keepText,
  messageOf,
  moveDraft,
  ownPlace,
  readDraft,
  regainPlace,
  registerOpenDraft,
  rememberWorkspaceNames,
  storedPlaceOf,
  takeOverDrafts,
  writeDraft,
} from './draftStore'
import { startTexts } from './startTexts'
import { usePagePlace } from './usePagePlace'
import { isOwnDraftKey, ownDraftKey } from './windowDrafts'

export type LiveDraft = ReturnType<typeof useLiveDraft>

const isAdoptedPair = (from: string, to: string) =>
  isProvisionalConversationId(from) && isSameConversation(from, to)

interface LiveDraftOptions {
  newDraftKey?: string
  /** Where the page's texts belong, if not in the conversation's workspace. */
  workspaceId?: string
}

const EMPTY: Draft = { json: null, files: [] }

const isVisible = () => document.visibilityState === 'visible'

/** The places whose next text is for the members, until the page closes. */
const commentPlaces = new Set<string>()
const emptyDraftAt = (at: DraftPlace) =>
  commentPlaces.has(recordKeyOf(at)) ? { ...EMPTY, isComment: true } : EMPTY

/**
 * The text in a page's composer, saved and restored with its place: a conversation, a new one, or a sent
 * question that is being corrected. If the place is gone, the text stays and can't be sent until it is used
 * in the new one.
 */
export function useLiveDraft({ newDraftKey = NEW_CHAT_DRAFT, workspaceId }: LiveDraftOptions = {}) {
  startTexts()
  const newKey = ownDraftKey(newDraftKey)
  const pagePlace = usePagePlace(newKey, workspaceId)
  const { data: workspaces } = useWorkspaceListQuery()
  watch(workspaces, (list) => list && rememberWorkspaceNames(list), { immediate: true })

  const live = shallowRef(EMPTY)
  /** The text as it stood in the composer before its writer changed it. */
  let shown = EMPTY
  /** The draft as last read or written, so that an unchanged draft doesn't overwrite another tab's. */
  let saved = EMPTY
  let savedAt = 0
  /** Where it is stored. */
  let savedIn: DraftPlace | null = null
  /** Where the text in the composer belongs. */
  const place = shallowRef<DraftPlace | null>(null)
  const isPlaceGone = computed(() => !!place.value && isKept(place.value))

  const isLostWorkspace = (workspaceId: string) =>
    !!workspaces.value &&
    workspaceId !== LABORATORY &&
    !workspaces.value.some(({ id }) => id === workspaceId) &&
    !isOwnDeletion(workspaceId)

  const read = (at: DraftPlace) => readDraft(storedPlaceOf(at))

  function show(draft: Draft) {
    savedIn = place.value && storedPlaceOf(place.value)
    savedAt = savedIn ? draftTime(savedIn) : 0
    // A new array tells the composer that it shows another draft's files.
    shown = { ...draft, files: [...draft.files] }
    saved = shown
    live.value = shown
  }

  function flush() {
    const at = place.value
    // An upload that ends later adds its file to what is stored.
    if (!at || (live.value === saved && !hasUploads(at))) return
    const target = storedPlaceOf(at)
    const isShared = !isOwnDraftKey(at.key) && !isKept(at)
    const isChangedElsewhere =
      isShared &&
      [target, lostPlaceOf(target)]
        .map(readDraft)
        .some((stored) => !isEmptyDraft(stored) && !isSameDraft(stored, saved))
    saved = live.value
    savedAt = Date.now()
    if (isChangedElsewhere && isEmptyDraft(saved)) return
    savedIn = isChangedElsewhere ? ownPlace(at) : target
    writeDraft(savedIn, saved)
  }

  /** Shows the text that belongs there. The present one stays in its place. */
  function open(at: DraftPlace, unwritten: Draft = emptyDraftAt(at)) {
    flush()
    if (place.value && isSamePlace(place.value, at)) return
    for (const each of [ownPlace(at), at]) regainPlace(each)
    place.value = at
    const stored = read(at)
    show(isEmptyDraft(stored) ? unwritten : stored)
  }

  /** The same place under a new name. What stands there already becomes a kept text. */
  function rename(from: DraftPlace, to: DraftPlace) {
    flush()
    const isOwnMoved = moveDraft(ownPlace(from), ownPlace(to))
    const isMoved = moveDraft(from, to) || isOwnMoved
    if (!place.value || !isSamePlace(place.value, from)) return
    // An empty composer shows what waits there, or stays as it is.
    if (!isMoved) return open(to, live.value)
    place.value = to
    savedIn = storedPlaceOf(to)
  }

  watch(
    pagePlace,
    (next, previous) => {
      if (!next) return
      if (!previous && !isEmptyDraft(live.value)) {
        // Typed before the place was known.
        keepDraft(next)
        place.value = next
        return flush()
      }
      if (previous?.uid === next.uid) {
        // A conversation's workspace may be known late. For a new chat, another one is another place.
        const isSamePage = previous.key === next.key && (next.key !== newKey || !previous.workspaceId)
        if (isSamePage || isAdoptedPair(previous.key, next.key)) rename(previous, next)
        if (previous.key === newKey && isLostWorkspace(previous.workspaceId))
          keepLostDrafts((at) => isSamePlace(at, previous))
        // The page leaves a lost place by itself. The text stays in front of its writer.
        if (isPlaceGone.value && next.key === newKey) return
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
      const stored = place.value ? read(place.value) : EMPTY
      if (live.value === saved && !isEmptyDraft(stored) && !isSameDraft(stored, saved)) show(stored)
      takeovers.value++
    }
    takeOverDrafts(pagePlace.value, showTaken).catch(console.warn)
  }
  watch(
    pagePlace,
    (next, previous) => {
      if (!next || !previous || !isAdoptedPair(previous.key, next.key)) takeOver()
    },
    { immediate: true },
  )

  const flushLater = useDebounceFn(flush, 400, { maxWait: 2000 })
  watch(live, (draft) => {
    if (place.value) commentPlaces[draft.isComment ? 'add' : 'delete'](recordKeyOf(place.value))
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
  registerOpenDraft({
    flush,
    reload() {
      if (!place.value) return
      // The text has lost its place. It stays in front of its writer.
      const lost = savedIn && !isEmptyDraft(saved) && followLostDraft(savedIn)
      if (lost) {
        place.value = lost
        savedIn = lost
      }
      const target = storedPlaceOf(place.value)
      const stored = readDraft(target)
      const isUntouched = live.value === saved
      const isNewer = !isUntouched || savedAt > draftTime(target)
      if (isPlaceGone.value && isNewer && !isEmptyDraft(stored)) {
        // Another window has moved an older version.
        live.value = { ...live.value, origin: stored.origin }
        return flush()
      }
      // What is being written stays, a question to be corrected too, and nothing fills an empty composer.
      const isStored = savedAt > 0 && !isEmptyDraft(saved)
      if (isUntouched && isStored && !isSameDraft(stored, saved)) show(stored)
    },
  })

  // "New chat" in a new chat doesn't change the page.
  onRepeatedNavigation((to) => {
    if (!to.params.id && isPlaceGone.value && pagePlace.value) open(pagePlace.value)
  })

  /** Moves a kept text into the page's composer. What stands there becomes a kept text. */
  function takeKept(from: DraftPlace) {
    if (!pagePlace.value) return
    const to = pagePlace.value
    open(to)
    moveDraft(from, storedPlaceOf(to))
    show(read(to))
  }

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
    place,
    draftId: computed(() => (place.value ? recordKeyOf(place.value) : undefined)),
    ready: computed(() => !!pagePlace.value?.workspaceId),
    /** The text may not be sent before its writer uses it in the page's new place. */
    isPlaceGone,
    takeKept,
    useHere() {
      if (place.value && isPlaceGone.value) takeKept(place.value)
    },
    /** While false, no other text may take the composer by itself. */
    isUntouched: () => isSameDraft(live.value, shown),
    /** The sent question whose correction stands in the composer. */
    correctedMessageId: computed(() =>
      place.value && !isPlaceGone.value ? (messageOf(place.value.key) ?? null) : null,
    ),
    /** Changes when texts of closed windows have come, which may be corrections. */
    takeovers,
    corrections: computed(() => (pagePlace.value ? correctionsIn(pagePlace.value) : [])),
    /** Puts a text into the composer. What stands there becomes a kept text. */
    put(draft: Draft): boolean {
      if (!pagePlace.value) return false
      takeKept(keepText(pagePlace.value, draft))
      return true
    },
    /** Opens the correction of a sent question, which begins with the question itself. */
    openCorrection(messageId: string, question: Draft) {
      if (!pagePlace.value) return
      open({ ...pagePlace.value, key: ownDraftKey(correctionKey(pagePlace.value.key, messageId)) }, question)
    },
    /** The correction waits with its question, unless it is deleted. */
    closeCorrection({ isDeleted = false } = {}) {
      if (!place.value || !pagePlace.value || isPlaceGone.value) return
      const at = place.value
      open(pagePlace.value)
      if (isDeleted && !isSamePlace(at, pagePlace.value)) deleteDrafts((other) => isSamePlace(other, at))
    },
    /** Call when a new conversation gets its server-assigned id. */
    rename,
  }
}
