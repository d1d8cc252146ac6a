import type { Asset } from '@api/records'
import { shallowRef } from 'vue'
import { isImageMediaType } from '@/content/attachments/mediaTypes'
import { withoutForbiddenCharacters } from '@/foundation/files/fileNames'
import { keepLocalPicture } from '@/server-state/assets/localPictures'
import { untranslatedMessage } from '@/ui/errors/errorText'
import { toAttachmentView } from './attachmentView'
import type { ComposerAttachment } from './ComposerAttachment'
import { fingerprintOf } from './pickedFile'

interface UploadOptions {
  upload: (file: File, signal: AbortSignal) => Promise<Asset>
}

/** A local file. Kept after the upload to detect duplicates. */
interface HeldFile {
  file: File
  abort?: AbortController
  previewUrl?: string
}

export const UPLOAD_CONCURRENCY = 3

/** Opened on its own, an SVG file would run its scripts as this app. */
const isPreviewed = (mediaType: string) => isImageMediaType(mediaType) && mediaType !== 'image/svg+xml'

export type AttachmentUploads = ReturnType<typeof createAttachmentUploads>

/** Uploads the files of a message, a few at a time and in order, and tracks their status. */
export function createAttachmentUploads({ upload }: UploadOptions) {
  const items = shallowRef<readonly ComposerAttachment[]>([])
  const held = new Map<string, HeldFile>()
  const waiting: string[] = []
  let active = 0

  function update(id: string, patch: Partial<ComposerAttachment>) {
    items.value = items.value.map((item) => (item.id === id ? { ...item, ...patch } : item))
  }

  function enqueue(id: string) {
    waiting.push(id)
    pump()
  }

  function pump() {
    while (active < UPLOAD_CONCURRENCY && waiting.length) {
      const id = waiting.shift()!
      const { file, abort } = held.get(id) ?? {}
      if (file && abort) void run(id, file, abort.signal)
    }
  }

  async function run(id: string, file: File, signal: AbortSignal) {
    active++
    update(id, { status: 'uploading' })
    try {
      finish(id, await upload(file, signal))
    } catch (error) {
      if (!signal.aborted) update(id, { status: 'error', error: untranslatedMessage(error) })
    } finally {
      active--
      pump()
    }
  }

  function finish(id: string, asset: Asset) {
    const { file, previewUrl } = held.get(id) ?? {}
    // Removed during the upload.
    if (!file) return
    held.delete(id)
    const { id: assetId, filename, mediaType, sizeBytes, url } = toAttachmentView(asset)
    if (previewUrl) keepLocalPicture(url, previewUrl)
    held.set(assetId, { file })
    items.value = items.value.map((item) =>
      item.id === id
        ? {
            id: assetId,
            name: filename ?? item.name,
            mediaType,
            sizeBytes: sizeBytes ?? item.sizeBytes,
            url,
            status: 'ready',
          }
        : item,
    )
  }

  function release(ids: Iterable<string>) {
    for (const id of ids) {
      const { abort, previewUrl } = held.get(id) ?? {}
      held.delete(id)
      abort?.abort()
      if (previewUrl) URL.revokeObjectURL(previewUrl)
    }
  }

  /** Aborts the uploads of all others. */
  function keepOnly(next: readonly ComposerAttachment[]) {
    const kept = new Set(next.map(({ id }) => id))
    release([...held.keys()].filter((id) => !kept.has(id)))
    items.value = next
  }

  return {
    items,
    keepOnly,
    /** Detects duplicates. */
    isHeld: (file: File) =>
      [...held.values()].some((other) => fingerprintOf(other.file) === fingerprintOf(file)),
    add(files: readonly File[]) {
      const added = files.map((file): ComposerAttachment => {
        const id = `upload:${crypto.randomUUID()}`
        const previewUrl = isPreviewed(file.type) ? URL.createObjectURL(file) : undefined
        held.set(id, { file, abort: new AbortController(), previewUrl })
        return {
          id,
          name: withoutForbiddenCharacters(file.name),
          mediaType: file.type,
          sizeBytes: file.size,
          url: previewUrl,
          status: 'queued',
        }
      })
      items.value = [...items.value, ...added]
      for (const { id } of added) enqueue(id)
    },
    retry(id: string) {
      const file = held.get(id)
      const hasFailed = items.value.some((item) => item.id === id && item.status === 'error')
      if (!file || !hasFailed) return
      file.abort = new AbortController()
      update(id, { status: 'queued', error: undefined })
      enqueue(id)
    },
    remove: (id: string) => keepOnly(items.value.filter((item) => item.id !== id)),
  }
}
