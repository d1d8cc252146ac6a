import { computed, onScopeDispose, shallowRef } from 'vue'
import {
  dropUploads,
  moveUploads,
  onUploadedLater,
  uploadingDrafts,
} from '@/composer/attachments/draftUploads'
import { deviceStorage } from '@/foundation/preferences/storage'
import { useService } from '@/foundation/runtime/services'
import { findCachedConversation } from '@/server-state/conversations/optimisticConversation'
import { useAuthState } from '@/session/state/useAuthState'
import { hasSignedOut } from '@/session/state/userDeparture'
import {
  type ComposerDraftRecord,
  type Draft,
  type DraftOrigin,
  type DraftPlace,
  draftAt,
  isDraftRecord,
  isEmptyDraft,
  isKept,
  isSameDraft,
  isSamePlace,
  lostPlaceOf,
  newKeptPlace,
  placeOf,
  recordKeyOf,
  type StoredDrafts,
  withDraft,
  withMovedDraft,
  withoutDrafts,
  writtenAt,
} from './composerDrafts'
import { isOwnDraftKey, ownDraftKey, sharedDraftKey, takeFromClosed, windowOf } from './windowDrafts'

/** The draft in an open composer, which may be newer than the stored one. */
interface OpenDraft {
  flush: () => void
  /** Follows the stored draft, unless it has been changed here. */
  reload: () => void
}

/** Earlier releases stored all drafts together. Each has a key of its own, so that windows don't overwrite each other's. */
const OLD_KEY = 'ombrix:composer-drafts'
const PREFIX = `${OLD_KEY}:`

/** Drafts that don't fit into the storage and are lost with the page. */
const unsaved = new Map<string, unknown>()
const records = shallowRef<StoredDrafts>(readStored())
splitOldRecord()
const openDrafts = new Set<OpenDraft>()
/** Names of the workspaces seen so far, to say where a text stood when one is gone. */
const workspaceNames = new Map<string, string>()

export function startDraftStore() {
  window.addEventListener('storage', ({ key }) => {
    if (key === null || key.startsWith(PREFIX)) reload()
  })
  window.addEventListener('beforeunload', (event) => {
    if (unsaved.size) event.preventDefault()
  })
  onUploadedLater(({ draftId, file, picked }) => {
    const place = storedPlaceOf(placeOf(draftId))
    const draft = readDraft(place)
    const files = [...draft.files.filter(({ id }) => id !== file.id), file]
    writeDraft(place, {
      ...draft,
      files: files.toSorted((a, b) => picked.indexOf(a.id) - picked.indexOf(b.id)),
    })
  })
}

/** The signed-in user's drafts, by conversation. */
export function useDraftTexts() {
  const { uid } = useAuthState()
  const texts = computed(
    () =>
      new Map(
        Object.entries(records.value).flatMap(([key, record]) =>
          isDraftRecord(record) && placeOf(key).uid === uid.value ? [[placeOf(key).key, record.text]] : [],
        ),
      ),
  )
  return (conversationId: string) =>
    texts.value.get(ownDraftKey(conversationId)) ?? texts.value.get(conversationId)
}

export interface KeptText extends ComposerDraftRecord {
  place: DraftPlace
}

/** The signed-in user's kept texts, newest first. */
export function useKeptTexts() {
  const { uid } = useAuthState()
  return computed<KeptText[]>(() =>
    Object.entries(records.value)
      .flatMap(([key, record]) => (isDraftRecord(record) ? { ...record, place: placeOf(key) } : []))
      .filter(({ place }) => place.uid === uid.value && isKept(place))
      .sort((a, b) => b.updatedAt - a.updatedAt),
  )
}

export const readDraft = (place: DraftPlace) => draftAt(records.value, place)
export const draftTime = (place: DraftPlace) => writtenAt(records.value, place)

/** Also works after the session has expired, but not after a sign-out. */
export function writeDraft(place: DraftPlace, draft: Draft) {
  const present = useAuthState().uid.value
  if (present ? present === place.uid : !hasSignedOut(place.uid))
    change((drafts) => withDraft(drafts, place, draft, Date.now()))
}

export interface Correction extends Draft {
  place: DraftPlace
  messageId: string
}

/** The corrections that wait in a conversation, except other windows', the latest first. */
export function correctionsIn(conversation: DraftPlace): Correction[] {
  const scope = `${recordKeyOf(conversation)}/`
  return Object.entries(records.value)
    .flatMap(([key, record]) => {
      const [place, shared] = [placeOf(key), sharedDraftKey(key)]
      const isHere = key.startsWith(scope) && [shared, ownDraftKey(shared)].includes(key)
      if (!isHere || !isDraftRecord(record)) return []
      return { ...readDraft(place), place, messageId: shared.slice(scope.length), at: record.updatedAt }
    })
    .sort((a, b) => b.at - a.at)
}

export const hasUploads = (place: DraftPlace) => uploadingDrafts().includes(recordKeyOf(place))

const isVacant = (place: DraftPlace) => isEmptyDraft(readDraft(place)) && !hasUploads(place)

/** Where this window stores a text on which another window is working too. */
export const ownPlace = (at: DraftPlace) => ({ ...at, key: ownDraftKey(at.key) })

/**
 * New chats and corrections are a window's own from the start. Conversations have a shared draft until two
 * windows change it.
 */
export const storedPlaceOf = (at: DraftPlace) =>
  isOwnDraftKey(at.key) || isEmptyDraft(readDraft(ownPlace(at))) ? at : ownPlace(at)

function isCopy(a: DraftPlace, b: DraftPlace) {
  const contentOf = (place: DraftPlace) => ({ ...readDraft(place), origin: undefined })
  return draftTime(a) > 0 && draftTime(a) === draftTime(b) && isSameDraft(contentOf(a), contentOf(b))
}

/** Moves a draft with its uploads. What stands in its new place becomes a kept text. */
export function moveDraft(from: DraftPlace, to: DraftPlace, origin?: DraftOrigin): boolean {
  if (isSamePlace(from, to) || isVacant(from)) return false
  // Another window may be in the middle of the same move.
  if (!isCopy(from, to)) keepDraft(to)
  change((drafts) => withMovedDraft(drafts, { from, to, origin }))
  moveUploads(recordKeyOf(from), recordKeyOf(to))
  return true
}

/** Makes the draft a kept text, which is listed above the composer. */
export const keepDraft = (place: DraftPlace) => moveDraft(place, newKeptPlace(place.uid), originOf(place))

/** Keeps a text that stood elsewhere than in a composer. With an id, several windows keep it once. */
export function keepText(
  place: DraftPlace,
  draft: Draft,
  { id, title }: { id?: string; title?: string } = {},
): DraftPlace {
  const kept = newKeptPlace(place.uid, id)
  writeDraft(kept, { ...draft, origin: originOf(place, title) })
  return kept
}

/** The conversation in which a draft or a correction stands. */
export const conversationOf = (key: string) => sharedDraftKey(key).split('/')[0]!
/** The sent question that a correction belongs to. */
export const messageOf = (key: string) => sharedDraftKey(key).split('/')[1]

export function originOf({ uid, workspaceId, key }: DraftPlace, title?: string): DraftOrigin {
  const conversationId = conversationOf(key)
  const cached = findCachedConversation(useService('$queryClient'), uid, conversationId)
  return { workspace: workspaceNames.get(workspaceId), title: title ?? cached?.title, conversationId }
}

export const rememberWorkspaceNames = (workspaces: readonly { id: string; name: string }[]) => {
  for (const { id, name } of workspaces) workspaceNames.set(id, name)
}

/** The places are gone. Their drafts become kept texts; an open one stays in its composer. */
export function keepLostDrafts(isLost: (place: DraftPlace) => boolean, title?: string) {
  // Another window may have done it already.
  reload()
  for (const draft of openDrafts) draft.flush()
  const keys = new Set([...Object.keys(records.value), ...uploadingDrafts()])
  for (const from of [...keys].map(placeOf).filter(isLost))
    moveDraft(from, lostPlaceOf(from), originOf(from, title))
  for (const draft of openDrafts) draft.reload()
}

/** Where the draft of a lost place stands. Another window may have noticed the loss first. */
export function followLostDraft(place: DraftPlace): DraftPlace | undefined {
  const to = lostPlaceOf(place)
  if (isVacant(to)) return undefined
  moveUploads(recordKeyOf(place), recordKeyOf(to))
  return to
}

/** The place is there again. What was lost with it before gets another name. */
export function regainPlace(place: DraftPlace) {
  const lost = lostPlaceOf(place)
  moveDraft(lost, newKeptPlace(place.uid), readDraft(lost).origin)
}

/** For what its writer has deleted. */
export function deleteDrafts(isGone: (place: DraftPlace) => boolean) {
  for (const draft of openDrafts) draft.flush()
  dropUploads((draftId) => isGone(placeOf(draftId)))
  change((drafts) => withoutDrafts(drafts, (key) => isGone(placeOf(key))))
  for (const draft of openDrafts) draft.reload()
}

/** Where the person's drafts stand. */
export const draftPlaces = (uid: string) =>
  Object.keys(records.value)
    .map(placeOf)
    .filter((place) => place.uid === uid && !isKept(place))

/** Deletes what others wrote. An empty id stands for nobody. */
export function keepOnlyDraftsOf(uid: string) {
  if (!uid) workspaceNames.clear()
  const isGone = (key: string) => !uid || !key.startsWith(`${uid}:`)
  change((drafts) => withoutDrafts(drafts, isGone))
  dropUploads(isGone)
}

/**
 * What closed windows, and earlier releases without windows, have left in an opened conversation or in a new
 * one becomes this window's, or a kept text if something stands there already.
 */
export async function takeOverDrafts(opened: DraftPlace, onTaken: () => void) {
  const left = () =>
    draftPlaces(opened.uid).filter(
      (place) =>
        [opened.workspaceId, ''].includes(place.workspaceId) &&
        conversationOf(place.key) === conversationOf(opened.key) &&
        !isSamePlace(place, opened),
    )
  const takeFrom = (owner: string) =>
    takeFromClosed(owner, () => {
      reload()
      for (const draft of openDrafts) draft.flush()
      for (const from of left().filter(({ key }) => windowOf(key) === owner)) {
        const shared = { ...from, key: sharedDraftKey(from.key) }
        const isFree = [shared, ownPlace(from)].every((to) => isSamePlace(to, from) || isVacant(to))
        if (from.workspaceId && isFree) moveDraft(from, ownPlace(from))
        else keepDraft(from)
      }
      // At once, since the next key would overwrite what has moved here.
      onTaken()
    })
  await Promise.all([...new Set(left().map(({ key }) => windowOf(key)))].map(takeFrom))
}

/** Registers an open composer. */
export function registerOpenDraft(draft: OpenDraft) {
  openDrafts.add(draft)
  onScopeDispose(() => openDrafts.delete(draft))
}

function reload() {
  records.value = readStored()
  for (const draft of openDrafts) draft.reload()
}

/** Re-reads storage first, since another tab may have changed it. */
function change(apply: (drafts: StoredDrafts) => StoredDrafts) {
  const current = readStored()
  const next = apply(current)
  // A draft that moves is written in its new place before it leaves the old one.
  for (const key of new Set([...Object.keys(next), ...Object.keys(current)])) {
    if (next[key] === current[key] && !unsaved.has(key)) continue
    const text = key in next ? JSON.stringify(next[key]) : null
    if (deviceStorage.write(PREFIX + key, text) || text === null) unsaved.delete(key)
    else unsaved.set(key, next[key])
  }
  records.value = next
}

function readStored(): StoredDrafts {
  const stored = deviceStorage.keys(PREFIX).map((key) => [key.slice(PREFIX.length), parse(key)])
  return { ...Object.fromEntries(stored), ...Object.fromEntries(unsaved) }
}

function splitOldRecord() {
  const old = parse(OLD_KEY)
  if (!old) return
  deviceStorage.write(OLD_KEY, null)
  // A window that still runs that release may have written on. Its texts count as a closed window's.
  const freeKeyOf = (key: string) =>
    key in records.value ? `${sharedDraftKey(key)}~${crypto.randomUUID()}` : key
  const moved = Object.entries(old).map(([key, record]) => [freeKeyOf(key), record])
  change((drafts) => ({ ...drafts, ...Object.fromEntries(moved) }))
}

function parse(key: string) {
  try {
    return JSON.parse(deviceStorage.read(key) ?? 'null')
  } catch {
    return null
  }
}
