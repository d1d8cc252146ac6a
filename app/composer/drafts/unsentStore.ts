import { useDebounceFn, useEventListener } from '@vueuse/core'
import { computed, effectScope, onScopeDispose, shallowRef, watch } from 'vue'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { whenIdle } from '@/foundation/loading/whenIdle'
import { useService } from '@/foundation/runtime/services'
import { singleton } from '@/foundation/runtime/singleton'
import { findCachedConversation } from '@/server-state/conversations/optimisticConversation'
import { createOutbox } from '@/server-state/sending/outbox'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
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
import { windows } from './thisWindow'
import {
  isSamePlace,
  NEW_CHAT,
  type Place,
  renamePlace,
  stays,
  storedText,
  textAt,
  type UnsentText,
} from './unsentText'

/** In milliseconds: what a crash may cost. */
const AUTOSAVE = { afterPause: 400, atLatest: 2_000 }

/** For what is typed before the page's place is known. */
const NOWHERE: Place = { uid: '', workspaceId: '', conversationId: NEW_CHAT }

interface Composer {
  /** Of the text that it shows. */
  id: string
  /** Where the next text comes from when this one is gone. */
  place: Place
  /** Whether its writer has changed the text since it was opened. */
  isTouched: boolean
}

/** The person's drafts, corrections, queued questions and kept texts. */
export const useUnsentTexts = () => singleton('unsent-texts', () => effectScope(true).run(createStore)!)

/** By it, a text's uploads go on while it isn't open. */
export const uploadsOf = ({ id, place }: Pick<UnsentText, 'id' | 'place'>) => `${place.uid}:${id}`

const isWritten = ({ writtenAt }: UnsentText) => writtenAt > 0
const isWorthKeeping = (text: UnsentText) => isWritten(text) || uploadingDrafts().includes(uploadsOf(text))

/** The places whose next text is for the members, until the page closes. */
const commentPlaces = new Set<string>()
const nameOf = ({ uid, conversationId, messageId }: Place) => [uid, conversationId, messageId].join()

const emptyDraftAt = (place: Place): Draft => ({
  json: null,
  files: [],
  ...(commentPlaces.has(nameOf(place)) && { isComment: true }),
})

export const newText = (place: Place, draft = emptyDraftAt(place)): UnsentText => ({
  ...draft,
  // A new array tells the composer that it shows another draft's files.
  files: [...draft.files],
  id: crypto.randomUUID(),
  place,
  windowId: windows.value[0],
  writtenAt: 0,
})

function createStore() {
  const { uid } = useAuthState()
  /** The newest first, and what stands in the composers, also if nothing is written there. */
  const texts = shallowRef<readonly UnsentText[]>([])
  const all = computed(() => texts.value.filter(isWritten))
  /** They change only together with the texts. */
  const composers = new Set<Composer>()
  /** By id, the version in storage of those that aren't stored as they stand here. 0 if there is none. */
  const unsaved = new Map<string, number>()
  /** Names of the workspaces seen so far, to say where a text stood when one is gone. */
  const workspaceNames = new Map<string, string>()
  let owner = ''

  const find = (id: string) => texts.value.find((text) => text.id === id)
  const storedVersion = ({ id, writtenAt }: UnsentText) => unsaved.get(id) ?? writtenAt

  /** A composer whose text has been sent, deleted or taken goes on with the one that belongs in its place. */
  function show(changed: readonly UnsentText[], isGone = (_: UnsentText) => false) {
    const others = texts.value.filter((text) => !isGone(text) && !changed.some(({ id }) => id === text.id))
    const present = [...changed, ...others].sort((a, b) => b.writtenAt - a.writtenAt)
    const shown = new Set<UnsentText>()
    for (const composer of composers) {
      let text = present.find(({ id }) => id === composer.id)
      if (!text || !stays(text, composer.place, windows.value)) {
        text = textFor(composer.place, present)
        Object.assign(composer, { id: text.id, isTouched: false })
      }
      composer.place = text.kept ? { ...composer.place, messageId: undefined } : text.place
      commentPlaces[text.isComment ? 'add' : 'delete'](nameOf(text.place))
      shown.add(text)
    }
    texts.value = [...new Set([...present.filter(isWorthKeeping), ...shown])]
  }

  const textFor = (place: Place, present: readonly UnsentText[], unwritten?: Draft) =>
    textAt(present.filter(isWorthKeeping), place, windows.value) ?? newText(place, unwritten)

  /** Shows the text that belongs there. The present one stays in its place. */
  function open(composer: Composer, place: Place, unwritten?: Draft) {
    const present = find(composer.id)
    const isThere = !!present && !present.kept && isSamePlace(present.place, place)
    const text = isThere ? { ...present, place } : textFor(place, texts.value, unwritten)
    Object.assign(composer, { id: text.id, place, isTouched: isThere && composer.isTouched })
    show([text])
  }

  const saveLater = useDebounceFn(save, AUTOSAVE.afterPause, { maxWait: AUTOSAVE.atLatest })
  useEventListener(document, 'visibilitychange', () => document.hidden && save())
  // Added before the outbox's listener, which keeps the page open if a text doesn't fit into the storage.
  useEventListener(window, ['beforeunload', 'pagehide'], save)

  const outbox = createOutbox<UnsentText>('text', {
    needs: storedText,
    show(stored) {
      const { id, writtenAt, place, kept, origin, queued } = stored
      const own = find(id)
      const isOlder = own && writtenAt < own.writtenAt && writtenAt <= storedVersion(own)
      // Another window has moved it before it knew what is written here.
      if (isOlder && stays(stored, own.place, windows.value)) {
        unsaved.set(id, writtenAt)
        void saveLater()
        show([{ ...own, place, kept, origin, queued }])
      } else {
        show([...setApart(id), stored])
      }
    },
    hide: (id) => show(setApart(id), (text) => text.id === id),
  })

  /** What is written here becomes another text if another window has changed or taken this one. */
  function setApart(id: string): UnsentText[] {
    const text = find(id)
    const isChangedHere = text && text.writtenAt > storedVersion(text)
    unsaved.delete(id)
    if (!isChangedHere) return []
    const copy = { ...text, id: crypto.randomUUID() }
    moveUploads(uploadsOf(text), uploadsOf(copy))
    for (const composer of composers) if (composer.id === id) composer.id = copy.id
    unsaved.set(copy.id, 0)
    void saveLater()
    return [copy]
  }

  /** Stores texts, but no others' and no empty ones. */
  function put(changed: readonly UnsentText[]) {
    const own = changed
      .filter(({ place }) => place.uid === owner)
      .map((text) => (isEmptyDraft(text) ? { ...text, writtenAt: 0 } : text))
      .map((text) => (text.kept && !text.origin ? { ...text, origin: originOf(text.place) } : text))
    for (const text of own) {
      const before = find(text.id)
      const version = before ? storedVersion(before) : 0
      unsaved.delete(text.id)
      if (!isWritten(text)) outbox.delete(text.id)
      else if (!outbox.put(text.id, text)) unsaved.set(text.id, version)
    }
    show(own)
  }

  /** Stores what has just been typed, and returns all texts as all windows have written them. */
  function save() {
    outbox.refresh()
    const changed = texts.value.filter(({ id }) => unsaved.has(id))
    if (changed.length) put(changed)
    return texts.value
  }

  function setOwner(uid: string) {
    if (uid === owner) return
    // What is typed before the person is known belongs to them.
    const isOthers = ({ place }: UnsentText) => owner !== '' || place.uid !== ''
    unsaved.clear()
    show([], isOthers)
    owner = uid
    outbox.open(uid)
  }
  // After an expired session, texts are kept for whoever was here last.
  watch(uid, (uid) => setOwner(uid || readLastConfirmedUid() || owner), { immediate: true, flush: 'sync' })
  onOwnerChange((uid) => {
    if (uid) return
    workspaceNames.clear()
    setOwner('')
  })

  /** The place has got another name. */
  function move(from: Place, name: Partial<Pick<Place, 'workspaceId' | 'conversationId'>>) {
    put(renamePlace(save().filter(isWorthKeeping), from, name, windows.value))
    // Composers without a written text.
    for (const composer of composers) {
      const text = find(composer.id)
      if (text && !text.kept && isSamePlace({ ...text.place, messageId: undefined }, from))
        open(composer, { ...text.place, ...name }, text)
    }
  }

  const { conversationAdoptions } = useMessageSendOperations()
  watch(
    conversationAdoptions,
    (adoptions) => {
      for (const { provisionalConversationId, canonicalConversationId: conversationId } of adoptions) {
        const from = { uid: owner, workspaceId: '', conversationId: provisionalConversationId }
        if (texts.value.some(({ place }) => place.conversationId === from.conversationId))
          move(from, { conversationId })
      }
    },
    { immediate: true, flush: 'sync' },
  )

  // What a closed window has left shows where nothing is written.
  watch(windows, () => show([], (text) => isEmptyDraft(text) && !isWorthKeeping(text)))

  onUploadedLater(({ draftId, file, picked }) => {
    const text = texts.value.find((each) => uploadsOf(each) === draftId)
    if (!text) return
    const files = [...text.files.filter(({ id }) => id !== file.id), file]
    files.sort((a, b) => picked.indexOf(a.id) - picked.indexOf(b.id))
    put([{ ...text, files, writtenAt: Math.max(Date.now(), text.writtenAt + 1) }])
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
    save,
    open,
    /** For as long as the page is open. */
    addComposer() {
      const composer: Composer = { id: '', place: NOWHERE, isTouched: false }
      composers.add(composer)
      onScopeDispose(() => composers.delete(composer))
      show([])
      return composer
    },
    write(composer: Composer, change: Partial<Draft>) {
      const present = find(composer.id)
      if (!present) return
      const text = { ...present, ...change }
      composer.isTouched = true
      unsaved.set(text.id, storedVersion(present))
      // Later than any other version, whatever the clock says.
      const writtenAt = Math.max(Date.now(), text.writtenAt + 1)
      show([{ ...text, windowId: windows.value[0], writtenAt }])
      // At once, so that a sent text doesn't come back after a reload, and other windows learn who writes now.
      if (isEmptyDraft(text) || present.windowId !== windows.value[0]) save()
      else void saveLater()
    },
    /** For what its writer has deleted. */
    remove(isGone: (text: UnsentText) => boolean) {
      const gone = save().filter(isGone)
      dropUploads((draftId) => gone.some((text) => uploadsOf(text) === draftId))
      put(gone.map((text) => ({ ...text, json: null, files: [] })))
    },
    /** The texts' places are gone. They are kept; an open one stays in its composer. */
    lose(isLost: (text: UnsentText) => boolean, title?: string) {
      const lost = save().filter((text) => isWorthKeeping(text) && !text.kept && isLost(text))
      const isNowKept = { queued: undefined, kept: 'lost' as const }
      put(lost.map((text) => ({ ...text, ...isNowKept, origin: originOf(text.place, title) })))
    },
    /** Keeps a text that stood elsewhere than in a composer. By its id, several windows keep it once. */
    keep(id: string, place: Place, draft: Draft, title?: string) {
      const origin = originOf(place, title)
      put([{ ...draft, id, place, windowId: windows.value[0], kept: 'lost', origin, writtenAt: Date.now() }])
    },
    move,
    rememberWorkspaceNames(workspaces: readonly { id: string; name: string }[]) {
      for (const { id, name } of workspaces) workspaceNames.set(id, name)
    },
  }
}
