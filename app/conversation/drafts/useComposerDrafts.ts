import { computed, onScopeDispose, shallowRef } from 'vue'
import { joinDocuments } from '@/composer/editor/joinDocuments'
import { deviceStorage } from '@/foundation/preferences/storage'
import {
  onConversationForgotten,
  onMessagesUnsent,
  onWorkspaceForgotten,
  type UnsentMessage,
} from '@/server-state/cache/userScopedState'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useAuthState } from '@/session/state/useAuthState'
import { hasSignedOut } from '@/session/state/userDeparture'
import {
  type ComposerDraftRecord,
  type DraftDocument,
  draftOf,
  draftScope,
  isDraftRecord,
  NEW_CHAT_DRAFT,
  type StoredDrafts,
  withDraft,
  withoutDrafts,
} from './composerDrafts'

/** A draft in a composer, which may be ahead of its stored copy. */
interface OpenDraft {
  flush: () => void
  reload: () => void
}

const STORAGE_KEY = 'ombrix:composer-drafts'

const records = shallowRef<StoredDrafts>(readStored())
const openDrafts = new Set<OpenDraft>()

window.addEventListener('storage', ({ key }) => {
  if (key === STORAGE_KEY || key === null) records.value = readStored()
})
onMessagesUnsent(takeBack)
onWorkspaceForgotten(({ uid, workspaceId }) => purgeWorkspaceDrafts(uid, workspaceId))
onConversationForgotten((conversationId) =>
  change((drafts) => withoutDrafts(drafts, (key) => key.endsWith(`:${conversationId}`))),
)

/** What was written but not sent, per conversation, for the signed-in person and the current workspace. */
export function useComposerDrafts() {
  const { uid } = useAuthState()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const scopeOf = (workspaceId: string | null) =>
    uid.value && workspaceId ? draftScope(uid.value, workspaceId) : null

  const scopedDraftMap = computed(() => {
    const scope = scopeOf(currentWorkspaceId.value)
    const drafts = new Map<string, ComposerDraftRecord>()
    for (const [key, record] of Object.entries(records.value)) {
      if (scope && key.startsWith(scope) && isDraftRecord(record)) drafts.set(key.slice(scope.length), record)
    }
    return drafts
  })

  function writeDraft(
    draftKey: string,
    document: DraftDocument | null,
    workspaceId = currentWorkspaceId.value,
  ) {
    const scope = scopeOf(workspaceId)
    if (scope) change((drafts) => withDraft(drafts, scope, draftKey, document, Date.now()))
  }

  return {
    records,
    scopedDraftMap,
    newChatDraft: computed(() => scopedDraftMap.value.get(NEW_CHAT_DRAFT) ?? null),
    ready: computed(() => scopeOf(currentWorkspaceId.value) !== null),
    readDraft(draftKey: string, workspaceId = currentWorkspaceId.value): DraftDocument | null {
      const scope = scopeOf(workspaceId)
      const record = scope && records.value[scope + draftKey]
      return isDraftRecord(record) ? record.json : null
    },
    writeDraft,
    clearDraft: (draftKey: string) => writeDraft(draftKey, null),
  }
}

/** Keeps a composer in step when unsent messages join the stored drafts. */
export function registerOpenDraft(draft: OpenDraft) {
  openDrafts.add(draft)
  onScopeDispose(() => openDrafts.delete(draft))
}

export function keepOnlyDraftsOf(uid: string) {
  change((drafts) => withoutDrafts(drafts, (key) => !uid || !key.startsWith(`${uid}:`)))
}

/** What could not be sent stands in the composer again when its writer is back, above what was written since. */
function takeBack(uid: string, unsent: readonly UnsentMessage[]) {
  if (!unsent.length || hasSignedOut(uid)) return
  for (const draft of openDrafts) draft.flush()
  for (const { workspaceId, conversationId, content } of unsent.toReversed()) {
    const scope = draftScope(uid, workspaceId)
    const draftKey = conversationId ?? NEW_CHAT_DRAFT
    change((drafts) => {
      const written = drafts[scope + draftKey]
      const document = joinDocuments(draftOf(content), isDraftRecord(written) ? written.json : null)
      return withDraft(drafts, scope, draftKey, document, Date.now())
    })
  }
  for (const draft of openDrafts) draft.reload()
}

export function purgeWorkspaceDrafts(uid: string, workspaceId: string) {
  const scope = draftScope(uid, workspaceId)
  if (uid && workspaceId) change((drafts) => withoutDrafts(drafts, (key) => key.startsWith(scope)))
}

/** Reads again before it writes: another tab may have changed its own drafts since. */
function change(apply: (drafts: StoredDrafts) => StoredDrafts | null) {
  const current = readStored() as StoredDrafts
  const next = apply(current) ?? current
  if (next !== current) deviceStorage.write(STORAGE_KEY, JSON.stringify(next))
  records.value = next
}

function readStored(): StoredDrafts {
  try {
    const stored = JSON.parse(deviceStorage.read(STORAGE_KEY) ?? '{}')
    return typeof stored === 'object' && stored !== null && !Array.isArray(stored) ? stored : {}
  } catch {
    return {}
  }
}
