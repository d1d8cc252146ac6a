import { useDebounceFn, useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { isOwnDeletion } from '@/server-state/access/ownDeletions'
import {
  isProvisionalConversationId,
  isSameConversation,
  toCanonicalConversationId,
} from '@/server-state/conversations/conversationIds'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import { useAuthState } from '@/session/state/useAuthState'
import {
  type Draft,
  type DraftPlace,
  isEmptyDraft,
  isSameDraft,
  joinDrafts,
  NEW_CHAT_DRAFT,
  recordKeyOf,
  type UnconfirmedMessage,
  withoutArrived,
} from './composerDrafts'
import {
  moveDraft,
  readDraft,
  registerOpenDraft,
  releaseClosedWindows,
  writeDraft,
} from './useComposerDrafts'
import { ownDraftKey } from './windowDrafts'

export const isAdoptedPair = (provisionalId: string, canonicalId: string) =>
  isProvisionalConversationId(provisionalId) &&
  toCanonicalConversationId(canonicalId) !== null &&
  isSameConversation(provisionalId, canonicalId)

/** The composer's draft, which is saved and restored per conversation. */
export function useLiveDraft({ newDraftKey = NEW_CHAT_DRAFT } = {}) {
  const newKey = ownDraftKey(newDraftKey)
  const place = useDraftPlace(newKey)
  const { data: workspaces } = useWorkspaceListQuery()
  const isListed = (workspaceId: string) => !!workspaces.value?.some(({ id }) => id === workspaceId)
  const live = shallowRef<Draft>({ json: null, files: [] })
  /** The draft as last read or written, so that an unchanged draft doesn't overwrite another tab's. */
  let kept = live.value

  const part = <Name extends 'json' | 'files'>(name: Name) =>
    computed<Draft[Name]>({
      get: () => live.value[name],
      set(value) {
        live.value = { ...live.value, [name]: value }
      },
    })

  function show(draft: Draft) {
    kept = draft
    live.value = draft
  }

  /** Also takes over drafts without a conversation and, if empty, those of closed windows. */
  function readWithStrays(at: DraftPlace) {
    if (at.key === newKey && at.workspaceId) {
      moveDraft({ ...at, workspaceId: '', key: newDraftKey }, at)
      if (isEmptyDraft(readDraft(at))) moveDraft({ ...at, key: newDraftKey }, at)
    }
    return readDraft(storedPlaceOf(at))
  }

  const ownPlace = (at: DraftPlace) => ({ ...at, key: ownDraftKey(at.key) })
  /** This window's own draft if it has one, because another window changed the shared one. */
  const storedPlaceOf = (at: DraftPlace) =>
    at.key === newKey || isEmptyDraft(readDraft(ownPlace(at))) ? at : ownPlace(at)

  function flush(at = place.value) {
    if (!at || live.value === kept) return
    const target = storedPlaceOf(at)
    const stored = readDraft(target)
    const isChangedElsewhere = at.key !== newKey && !isEmptyDraft(stored) && !isSameDraft(stored, kept)
    kept = live.value
    if (!isChangedElsewhere) writeDraft(target, kept)
    else if (!isEmptyDraft(kept)) writeDraft(ownPlace(at), kept)
  }

  /** Moves the draft when a new conversation gets its server-assigned id. */
  function adoptConversationDraft(provisionalId: string, canonicalId: string, workspaceId: string) {
    const { uid, key } = place.value ?? {}
    if (!uid || !isAdoptedPair(provisionalId, canonicalId)) return false
    if (key === provisionalId) flush()
    moveDraft({ uid, workspaceId, key: provisionalId }, { uid, workspaceId, key: canonicalId })
    return true
  }

  watch(
    place,
    (next, previous) => {
      if (!next) return
      releaseClosedWindows().catch(console.warn)
      if (!previous) {
        const typed = live.value
        show(readWithStrays(next))
        if (!isEmptyDraft(typed)) live.value = joinDrafts(kept, typed)
        return
      }
      if (next.uid === previous.uid && isAdoptedPair(previous.key, next.key)) {
        moveDraft(previous, next)
        kept = live.value
        return writeDraft(next, kept)
      }
      flush(previous)
      // A new chat's draft comes along if its workspace has only become known, or was taken away.
      const staysBehind =
        next.key === newKey && (isListed(previous.workspaceId) || isOwnDeletion(previous.workspaceId))
      if (next.uid === previous.uid && next.key === previous.key && !staysBehind) moveDraft(previous, next)
      show(readWithStrays(next))
    },
    { immediate: true },
  )
  const flushLater = useDebounceFn(() => flush(), 400, { maxWait: 2000 })
  // Writes an emptied draft at once, so that a sent text doesn't come back after a reload.
  watch(live, ({ json, files }) => void (json || files.length ? flushLater() : flush()))
  useEventListener(document, 'visibilitychange', () => {
    if (document.visibilityState === 'hidden') flush()
  })
  useEventListener(window, 'pagehide', () => flush())
  registerOpenDraft({
    flush,
    reload() {
      if (!place.value) return
      // Doesn't change a new chat that is being written.
      const stored = isEmptyDraft(live.value)
        ? readWithStrays(place.value)
        : readDraft(storedPlaceOf(place.value))
      // Keeps the same files array, since a new one would abort the uploads.
      if (!isSameDraft(stored, kept)) show(stored)
    },
  })
  onScopeDispose(() => flush())

  return {
    liveDraft: part('json'),
    liveFiles: part('files'),
    isAsking: computed({
      get: () => !live.value.isComment,
      set(isAsking) {
        live.value = { ...live.value, isComment: !isAsking }
      },
    }),
    draftId: computed(() => (place.value ? recordKeyOf(place.value) : undefined)),
    ready: computed(() => !!place.value?.workspaceId),
    adoptConversationDraft,
    unsent: computed(() => live.value.unsent ?? []),
    /** Removes messages that have arrived from the draft. */
    dropArrived(hasArrived: (message: UnconfirmedMessage) => boolean) {
      for (const message of (live.value.unsent ?? []).filter(hasArrived))
        live.value = withoutArrived(live.value, message)
    },
  }
}

function useDraftPlace(newKey: string) {
  const { uid } = useAuthState()
  const { selectedConversationId } = useSelectedConversation()
  const workspaceId = useDraftWorkspaceId()
  return computed<DraftPlace | null>((previous = null) => {
    const place = {
      uid: uid.value,
      workspaceId: workspaceId.value ?? '',
      key: selectedConversationId.value ?? newKey,
    }
    const isSame = place.uid === previous?.uid && place.key === previous.key
    // When the session ends, the draft stays with its old place.
    const isUnknown = !place.uid || (isSame && !place.workspaceId)
    return isUnknown || (isSame && place.workspaceId === previous.workspaceId) ? previous : place
  })
}

/** The conversation's workspace, since the workspace switcher changes the current one first. */
function useDraftWorkspaceId() {
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { selectedConversationId } = useSelectedConversation()
  const { data: conversation } = useConversationQuery(selectedConversationId, false)
  const { lifecycle } = useMessageSendState()
  return computed(() => {
    const id = selectedConversationId.value
    const stored = conversation.value?.id === id ? conversation.value : undefined
    const sent = lifecycle.list().find(({ conversationId }) => conversationId === id)?.snapshot
    return (stored ?? sent)?.workspaceId || currentWorkspaceId.value
  })
}
