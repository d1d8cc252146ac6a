import { useDebounceFn, useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { joinDocuments } from '@/composer/editor/joinDocuments'
import {
  isProvisionalConversationId,
  isSameConversation,
  toCanonicalConversationId,
} from '@/server-state/conversations/conversationIds'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { type DraftDocument, isEmptyDraftDocument, NEW_CHAT_DRAFT } from './composerDrafts'
import { registerOpenDraft, useComposerDrafts } from './useComposerDrafts'

/** Drafts of conversations that the service hasn't named yet; they can't be found again after a reload. */
const provisionalDrafts = new Map<string, DraftDocument>()

const copy = (document: DraftDocument | null): DraftDocument | null =>
  document && JSON.parse(JSON.stringify(document))

export const isAdoptedPair = (provisionalId: string, canonicalId: string) =>
  isProvisionalConversationId(provisionalId) &&
  toCanonicalConversationId(canonicalId) !== null &&
  isSameConversation(provisionalId, canonicalId)

/** What stands in the composer: each conversation has its own, and none is lost by leaving. */
export function useLiveDraft({ newDraftKey = NEW_CHAT_DRAFT } = {}) {
  const drafts = useComposerDrafts()
  const draftWorkspaceId = useDraftWorkspaceId()
  const { selectedConversationId } = useSelectedConversation()
  const liveDraft = shallowRef<DraftDocument | null>(null)
  /** As last read or written: what wasn't changed here must not replace what another tab has written since. */
  let kept: DraftDocument | null = null
  const draftKey = () => selectedConversationId.value ?? newDraftKey

  function read(workspaceId: string | null, key: string) {
    if (!workspaceId) return null
    if (isProvisionalConversationId(key)) return copy(provisionalDrafts.get(`${workspaceId}:${key}`) ?? null)
    return drafts.readDraft(key, workspaceId)
  }

  function write(workspaceId: string | null, key: string, document: DraftDocument | null) {
    if (!workspaceId) return
    if (!isProvisionalConversationId(key)) return drafts.writeDraft(key, document, workspaceId)
    if (isEmptyDraftDocument(document)) provisionalDrafts.delete(`${workspaceId}:${key}`)
    else provisionalDrafts.set(`${workspaceId}:${key}`, copy(document)!)
  }

  function show(document: DraftDocument | null) {
    kept = document
    liveDraft.value = document
  }

  function flush() {
    if (!drafts.ready.value || liveDraft.value === kept) return
    kept = liveDraft.value
    write(draftWorkspaceId.value, draftKey(), kept)
  }

  /** The service has named a new conversation; its draft goes along. */
  function adoptConversationDraft(
    provisionalId: string,
    canonicalId: string,
    workspaceId = draftWorkspaceId.value,
  ) {
    if (!workspaceId || !isAdoptedPair(provisionalId, canonicalId)) return false
    const isOnScreen = draftKey() === provisionalId && draftWorkspaceId.value === workspaceId
    if (isOnScreen) write(workspaceId, provisionalId, liveDraft.value)
    const key = `${workspaceId}:${provisionalId}`
    const carried = provisionalDrafts.get(key)
    if (carried || isOnScreen) drafts.writeDraft(canonicalId, copy(carried ?? null), workspaceId)
    provisionalDrafts.delete(key)
    return true
  }

  watch([draftWorkspaceId, draftKey], ([workspaceId, key], [previousWorkspaceId, previousKey]) => {
    // Somebody wrote before it was known where: the text goes along, below what was kept there.
    const isSamePlace = key === previousKey && (!previousWorkspaceId || key !== newDraftKey)
    if (isSamePlace) {
      write(previousWorkspaceId, previousKey, null)
      kept = null
      liveDraft.value = joinDocuments(read(workspaceId, key), liveDraft.value)
      return
    }
    if (liveDraft.value !== kept) write(previousWorkspaceId, previousKey, liveDraft.value)
    if (workspaceId === previousWorkspaceId && isAdoptedPair(previousKey, key)) {
      adoptConversationDraft(previousKey, key, workspaceId)
    } else {
      show(read(workspaceId, key))
    }
  })
  watch(
    drafts.ready,
    (ready) => {
      if (ready && isEmptyDraftDocument(liveDraft.value)) show(read(draftWorkspaceId.value, draftKey()))
    },
    { immediate: true },
  )
  watch(liveDraft, useDebounceFn(flush, 400))
  useEventListener(document, 'visibilitychange', () => {
    if (document.visibilityState === 'hidden') flush()
  })
  useEventListener(window, 'pagehide', flush)
  registerOpenDraft({
    flush,
    reload() {
      if (drafts.ready.value) show(read(draftWorkspaceId.value, draftKey()))
    },
  })
  onScopeDispose(flush)

  return { liveDraft, ready: drafts.ready, flush, adoptConversationDraft }
}

/** A draft is filed under its conversation's workspace: the switcher changes the current one before it leaves. */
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
