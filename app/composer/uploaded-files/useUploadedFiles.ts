import type { Asset } from '@api/records'
import { computed } from 'vue'
import { attachmentExtension } from '@/content/attachments/mediaTypes'
import { translate } from '@/foundation/i18n/i18n'
import { useNumberLocale } from '@/foundation/i18n/numberLocale'
import { useUserAssetsQuery } from '@/server-state/assets/assets'
import type { ReactiveFlag } from '@/server-state/cache/usePrivateQuery'
import { type AttachmentView, formatAttachmentSize, toAttachmentView } from '../attachments/attachmentView'

/** An upload with the texts that its row shows. */
export interface UploadedFile extends AttachmentView {
  displayName: string
  extension: string | null
  /** Size and date. */
  meta: string
}

export type UploadedFiles = ReturnType<typeof useUploadedFiles>

/** The person's uploads, as far as their pages are loaded. */
export function useUploadedFiles(enabled?: ReactiveFlag) {
  const query = useUserAssetsQuery(enabled)
  const { formatDate } = useNumberLocale()

  const files = computed(() => {
    const assets = query.data.value?.pages.flatMap((page) => page.assets) ?? []
    // An upload may shift a file to the next page, so it can be listed twice.
    const byId = new Map(assets.map((asset) => [asset.id, asset]))
    return [...byId.values()].map((asset) => toUploadedFile(asset, formatDate))
  })
  const total = computed(() => query.data.value?.pages[0]?.totalItems ?? 0)

  return { query, files, total }
}

function toUploadedFile(asset: Asset, formatDate: (isoTime: string) => string): UploadedFile {
  const view = toAttachmentView(asset)
  const size = formatAttachmentSize(view.sizeBytes)
  return {
    ...view,
    displayName: view.filename ?? `(${translate('attachment-untitled')})`,
    extension: attachmentExtension(view),
    meta: [size, formatDate(view.createdAt)].filter(Boolean).join(translate('separator')),
  }
}
