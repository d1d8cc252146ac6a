import { computed, onScopeDispose, shallowRef } from 'vue'
import {
  draftsWithUploads,
  dropUploads,
  moveUploads,
  onUploadedLater,
} from '@/composer/attachments/draftUploads'
import { usePlatform } from '@/foundation/platform/usePlatform'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import {
  allUnsentMessages,
  onConversationForgotten,
  onMessagesUnsent,
  onWorkspaceForgotten,
  type UnsentMessage,
} from '@/server-state/cache/userScopedState'
import { isProvisionalConversationId } from '@/server-state/conversations/conversationIds'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useAuthState } from '@/session/state/useAuthState'
import { hasSignedOut } from '@/session/state/userDeparture'
import {
  type ComposerDraftRecord,
  type Draft,
  type DraftPlace,
  draftAt,
  draftOf,
  draftScope,
  isDraftRecord,
  joinDrafts,
  NEW_CHAT_DRAFT,
  placeOf,
  recordKeyOf,
  type StoredDrafts,
  withDraft,
  withMovedDraft,
  withoutDrafts,
} from './composerDrafts'
import { findClosedWindows, isOwnDraftKey, ownDraftKey, sharedDraftKey } from './windowDrafts'

/** The draft in an open composer, which may be newer than the stored one. */
interface OpenDraft {
  flush: () => void
  reload: () => void
}

const STORAGE_KEY = 'ombrix:composer-drafts'
const INTERRUPTED_KEY = 'ombrix:interrupted-messages'

const records = shallowRef<StoredDrafts>(readStored())
/** False while storage is full or blocked. Drafts are then only kept in memory. */
let isStored = true
const openDrafts = new Set<OpenDraft>()
/** Deleted conversations, and whether the user deleted them. */
const goneConversations = new Map<string, boolean>()

/** Drafts of provisional conversations are only kept in memory. */
const isProvisional = (recordKey: string) => isProvisionalConversationId(placeOf(recordKey).key)
/** Drafts without a conversation are moved to the next new chat. */
const toAnyNewChat = ({ uid }: DraftPlace) => ({ uid, workspaceId: '', key: NEW_CHAT_DRAFT })

window.addEventListener('storage', ({ key }) => {
  if (key === STORAGE_KEY || key === null) records.value = readCurrent()
})
// Provisional ids don't survive a reload.
window.addEventListener('pagehide', () =>
  moveDrafts(isProvisional, (place) => ({ ...place, key: ownDraftKey(NEW_CHAT_DRAFT) })),
)
onMessagesUnsent(takeBack)
onUploadedLater(({ draftId, file, picked }) =>
  changeDraft(placeOf(draftId), (kept) => {
    const { files, ...draft } = joinDrafts(kept, { json: null, files: [file] })
    return { ...draft, files: files.toSorted((a, b) => picked.indexOf(a.id) - picked.indexOf(b.id)) }
  }),
)

// Phones may kill hidden pages without an event. The apps lose session storage then, but have only one
// window, so they use local storage.
const interrupted = usePlatform().isNativeShell ? deviceStorage : tabStorage
document.addEventListener('visibilitychange', () => {
  const unsent = document.visibilityState === 'hidden' ? allUnsentMessages() : []
  // A hidden page may still send its queue.
  const createdAt = new Date().toISOString()
  const copy = {
    uid: useAuthState().uid.value,
    unsent: unsent.map((message) => ({ createdAt, ...message })),
  }
  interrupted.write(INTERRUPTED_KEY, unsent.length ? JSON.stringify(copy) : null)
})
window.addEventListener('pagehide', () => interrupted.write(INTERRUPTED_KEY, null))

onWorkspaceForgotten(({ uid, workspaceId, isOwnDeletion }) => {
  const scope = draftScope(uid, workspaceId)
  if (uid && workspaceId) moveDrafts((key) => key.startsWith(scope), isOwnDeletion ? null : toAnyNewChat)
})
onConversationForgotten((conversationId, isOwnDeletion) => {
  goneConversations.set(conversationId, isOwnDeletion)
  moveDrafts(
    (key) => sharedDraftKey(placeOf(key).key) === conversationId,
    isOwnDeletion ? null : toAnyNewChat,
  )
})

/** Drafts of the signed-in user in the current workspace, by conversation. */
export function useComposerDrafts() {
  const { uid } = useAuthState()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const scopedDraftMap = computed(() => {
    const scope = uid.value && currentWorkspaceId.value && draftScope(uid.value, currentWorkspaceId.value)
    const drafts = new Map<string, ComposerDraftRecord>()
    for (const [key, record] of Object.entries(records.value)) {
      if (scope && key.startsWith(scope) && isDraftRecord(record)) drafts.set(key.slice(scope.length), record)
    }
    return drafts
  })
  return { scopedDraftMap }
}

export const readDraft = (place: DraftPlace) => draftAt(records.value, place)

/** Also works after the session has expired, but not after a sign-out. */
export function writeDraft(place: DraftPlace, draft: Draft) {
  const present = useAuthState().uid.value
  if (present ? present === place.uid : !hasSignedOut(place.uid))
    change((drafts) => withDraft(drafts, place, draft, Date.now()))
}

export function moveDraft(from: DraftPlace, to: DraftPlace) {
  change((drafts) => withMovedDraft(drafts, from, to, Date.now()))
  moveUploads(recordKeyOf(from), recordKeyOf(to))
}

/** Moves drafts that closed windows kept for themselves to the shared key. */
export async function releaseClosedWindows() {
  const draftKeys = () => Object.keys(records.value).map((recordKey) => placeOf(recordKey).key)
  if (!draftKeys().some(isOwnDraftKey)) return
  const closedWindows = await findClosedWindows()
  if (draftKeys().some(closedWindows.haveLeft))
    moveDrafts(
      (recordKey) => closedWindows.haveLeft(placeOf(recordKey).key),
      (place) => ({ ...place, key: sharedDraftKey(place.key) }),
    )
}

/** Registers an open draft, which is updated when the stored one changes. */
export function registerOpenDraft(draft: OpenDraft) {
  openDrafts.add(draft)
  onScopeDispose(() => openDrafts.delete(draft))
}

export function keepOnlyDraftsOf(uid: string) {
  const isGone = (key: string) => !uid || !key.startsWith(`${uid}:`)
  interrupted.write(INTERRUPTED_KEY, null)
  change((drafts) => withoutDrafts(drafts, isGone))
  dropUploads(isGone)
}

/** Puts unsent messages back into the draft, above newer text. */
function takeBack(uid: string, unsent: readonly UnsentMessage[]) {
  for (const message of unsent.toReversed()) {
    const { workspaceId, conversationId, kind, content, mention, createdAt, attachments = [] } = message
    const place = { uid, workspaceId, key: conversationId ?? ownDraftKey(NEW_CHAT_DRAFT) }
    const attachmentIds = attachments.map(({ id }) => id)
    returnToDraft(place, {
      json: draftOf(content, mention),
      isComment: kind === 'message',
      files: attachments,
      ...(createdAt && { unsent: [{ content, attachmentIds, sentAt: createdAt }] }),
    })
  }
}

function takeBackInterrupted() {
  const copy = interrupted.read(INTERRUPTED_KEY)
  interrupted.write(INTERRUPTED_KEY, null)
  if (!copy) return
  const { uid, unsent } = JSON.parse(copy)
  takeBack(uid, unsent)
}

/** Inserts a draft above the current one. */
export const returnToDraft = (to: DraftPlace, draft: Draft) =>
  changeDraft(to, (kept) => joinDrafts(draft, kept))

function changeDraft(at: DraftPlace, apply: (kept: Draft) => Draft) {
  const isThrownAway = goneConversations.get(at.key)
  if (isThrownAway) return
  const place = isThrownAway === false ? toAnyNewChat(at) : at
  besideOpenDrafts(() => writeDraft(place, apply(readDraft(place))))
}

/** Deletes the drafts if there is no new place. */
function moveDrafts(
  isMoved: (recordKey: string) => boolean,
  newPlaceOf: ((of: DraftPlace) => DraftPlace) | null,
) {
  besideOpenDrafts(() => {
    if (!newPlaceOf) {
      dropUploads(isMoved)
      return change((drafts) => withoutDrafts(drafts, isMoved))
    }
    const keys = new Set([...Object.keys(records.value), ...draftsWithUploads()])
    for (const place of [...keys].filter(isMoved).map(placeOf)) moveDraft(place, newPlaceOf(place))
  })
}

function besideOpenDrafts(work: () => void) {
  for (const draft of openDrafts) draft.flush()
  work()
  for (const draft of openDrafts) draft.reload()
}

/** Re-reads storage first, since another tab may have changed it. */
function change(apply: (drafts: StoredDrafts) => StoredDrafts) {
  const current = readCurrent()
  const next = apply(current)
  if (next !== current)
    isStored = deviceStorage.write(STORAGE_KEY, JSON.stringify(withoutDrafts(next, isProvisional)))
  records.value = next
}

const readCurrent = () =>
  isStored
    ? { ...readStored(), ...withoutDrafts(records.value, (key) => !isProvisional(key)) }
    : records.value

function readStored(): StoredDrafts {
  try {
    const stored = JSON.parse(deviceStorage.read(STORAGE_KEY) ?? '{}')
    return typeof stored === 'object' && stored !== null && !Array.isArray(stored) ? stored : {}
  } catch {
    return {}
  }
}

// Last, since it needs the functions above.
takeBackInterrupted()
