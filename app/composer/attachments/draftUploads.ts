import { effectScope, watch } from 'vue'
import { usePlatform } from '@/foundation/platform/usePlatform'
import { deviceStorage, tabStorage } from '@/foundation/preferences/storage'
import type { UploadedAttachment } from '@/server-state/sending/sendSnapshot'
import type { AttachmentUploads } from './attachmentUploads'
import type { ComposerAttachment } from './ComposerAttachment'

interface DraftUploads {
  uploads: AttachmentUploads
  /** Set while the draft isn't open. */
  stopReporting?: () => void
}

const INTERRUPTED_KEY = 'ombrix:interrupted-uploads'

const byDraft = new Map<string, DraftUploads>()

/** `picked` has the ids of the draft's files in their order. */
type LateUploadListener = (upload: { draftId: string; file: UploadedAttachment; picked: string[] }) => void
let reportLateUpload: LateUploadListener = () => {}
/** Sets what happens when an upload of a draft that isn't open has finished. */
export function onUploadedLater(listener: LateUploadListener) {
  reportLateUpload = listener
}

/** Returns a draft's uploads, which continue while it isn't open. */
export function openUploads(draftId: string, create: () => AttachmentUploads): AttachmentUploads {
  const { uploads, stopReporting } = byDraft.get(draftId) ?? { uploads: create() }
  stopReporting?.()
  byDraft.set(draftId, { uploads })
  return uploads
}

const draftOf = (uploads: AttachmentUploads) =>
  [...byDraft].find(([, entry]) => entry.uploads === uploads)?.[0]

export function leaveUploads(uploads: AttachmentUploads) {
  const draftId = draftOf(uploads)
  if (!draftId) return
  if (!uploads.items.value.some(isUnfinished)) return byDraft.delete(draftId)
  const scope = effectScope(true)
  byDraft.set(draftId, { uploads, stopReporting: () => scope.stop() })
  const report = (items: readonly ComposerAttachment[], before: readonly ComposerAttachment[]) => {
    // The draft may have moved since.
    const currentId = draftOf(uploads) ?? draftId
    const picked = items.map(({ id }) => id)
    for (const file of uploadedOf(items))
      if (!before.some(({ id }) => id === file.id)) reportLateUpload({ draftId: currentId, file, picked })
    if (items.some(isUnfinished)) return
    scope.stop()
    byDraft.delete(currentId)
  }
  scope.run(() => watch(uploads.items, report, { flush: 'sync' }))
}

export const uploadingDrafts = () =>
  [...byDraft].flatMap(([id, { uploads }]) => (uploads.items.value.some(isUnfinished) ? id : []))

/** Must not be called for a draft that has running uploads in its new place. */
export function moveUploads(from: string, to: string) {
  const entry = byDraft.get(from)
  if (!entry) return
  byDraft.delete(from)
  byDraft.set(to, entry)
}

/** Call for discarded drafts and at sign-out. */
export function dropUploads(isGone: (draftId: string) => boolean) {
  for (const [draftId, { uploads }] of byDraft) if (isGone(draftId)) uploads.keepOnly([])
  noteInterrupted(readInterrupted().filter(([draftId]) => !isGone(draftId)))
}

export const uploadedOf = (items: readonly ComposerAttachment[]): UploadedAttachment[] =>
  items
    .filter(({ status }) => status === 'ready')
    .map(({ status: _, error: __, url = '', ...file }) => ({ ...file, url }))

const isUnfinished = ({ status }: ComposerAttachment) => status !== 'ready'

// Closing the page aborts uploads. Browsers ask first, but shells can close hidden pages without an event.
type Interrupted = [draftId: string, name: string][]
const { isNativeShell } = usePlatform()
const storage = isNativeShell ? deviceStorage : tabStorage

const unfinished = (): Interrupted =>
  [...byDraft].flatMap(([draftId, { uploads }]) =>
    uploads.items.value.filter(isUnfinished).map(({ name }): Interrupted[number] => [draftId, name]),
  )

const readInterrupted = (): Interrupted => JSON.parse(storage.read(INTERRUPTED_KEY) ?? '[]')

const noteInterrupted = (files: Interrupted) =>
  storage.write(INTERRUPTED_KEY, files.length ? JSON.stringify(files) : null)

export function startNotingUploads() {
  window.addEventListener('pagehide', () => noteInterrupted(unfinished()))
  document.addEventListener('visibilitychange', () =>
    noteInterrupted(document.visibilityState === 'hidden' ? unfinished() : []),
  )
  window.addEventListener('beforeunload', (event) => {
    if (!isNativeShell && unfinished().length) event.preventDefault()
  })
}

/** Returns the names of the person's files whose upload was interrupted by closing the page. Clears all. */
export function takeInterrupted(uid: string): string[] {
  const own = readInterrupted().filter(([draftId]) => draftId.startsWith(`${uid}:`))
  noteInterrupted([])
  return own.map(([, name]) => name)
}
