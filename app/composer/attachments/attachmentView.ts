import type { Asset, AttachmentConstraints } from '@api/records'
import { isImageMediaType, mediaTypeIcon } from '@/content/attachments/mediaTypes'
import { withoutForbiddenCharacters } from '@/foundation/files/fileNames'
import { localeCode } from '@/foundation/i18n/i18n'
import { resolveNumberLocale } from '@/foundation/i18n/locales'
import { type AttachmentRejection, normalizeMediaType } from './attachmentRules'

/** An uploaded file as people see it. */
export interface AttachmentView extends Pick<Asset, 'id' | 'url' | 'type' | 'mediaType' | 'createdAt'> {
  filename: string | null
  sizeBytes: number | null
}

/** Accepted file types as shown in badges. */
export type AttachmentKind = 'all' | 'image' | 'pdf' | 'audio' | 'video' | 'text' | 'other'

const SIZE_UNITS = ['B', 'KB', 'MB', 'GB', 'TB']
/** Unit names of `Intl.NumberFormat`. */
const SIZE_WORDS = ['byte', 'kilobyte', 'megabyte', 'gigabyte', 'terabyte']

const KINDS: readonly [AttachmentKind, RegExp][] = [
  ['all', /^\*(?:\/\*)?$/],
  ['image', /^image\//],
  ['pdf', /^application\/pdf$/],
  ['audio', /^audio\//],
  ['video', /^video\//],
  ['text', /^text\/|json|csv/],
  ['other', /(?:)/],
]

export function toAttachmentView(asset: Asset): AttachmentView {
  const { id, url, type, mediaType, originalFilename, sizeBytes, createdAt } = asset
  return {
    id,
    url,
    type,
    mediaType,
    createdAt,
    filename: originalFilename?.trim() ? withoutForbiddenCharacters(originalFilename) : null,
    sizeBytes: sizeBytes > 0 ? sizeBytes : null,
  }
}

export const isImageAttachment = ({ type, mediaType }: Pick<AttachmentView, 'type' | 'mediaType'>) =>
  type === 'image' || isImageMediaType(mediaType)

export const attachmentIcon = ({ mediaType }: Pick<AttachmentView, 'mediaType'>) => mediaTypeIcon(mediaType)

export function formatAttachmentSize(bytes: number | null, locale: string = localeCode.value): string | null {
  if (bytes === null) return null
  let size = bytes
  let unit = 0
  // 1023.5 KB shows as 1 MB, not 1024 KB.
  while (size >= 1023.5 && unit < SIZE_UNITS.length - 1) {
    size /= 1024
    unit++
  }
  const format = { maximumFractionDigits: size < 10 ? 1 : 0, useGrouping: false }
  // In Persian and Arabic text, a Latin unit would be reordered with its number.
  const word = { style: 'unit', unit: SIZE_WORDS[unit], unitDisplay: 'long' } as const
  const isWrittenOut = /^(?:fa|ar)/.test(locale)
  const number = size.toLocaleString(
    resolveNumberLocale(locale),
    isWrittenOut ? { ...format, ...word } : format,
  )
  return isWrittenOut ? number : `${number} ${SIZE_UNITS[unit]}`
}

export function attachmentKind(mediaType: string): AttachmentKind {
  const type = normalizeMediaType(mediaType)
  return KINDS.find(([, pattern]) => pattern.test(type))?.[0] ?? 'other'
}

export function acceptedAttachmentKinds(rules: AttachmentConstraints | null): AttachmentKind[] {
  const accepted = new Set(rules?.allowedMimeTypes.map(attachmentKind))
  if (accepted.has('all')) return ['all']
  return KINDS.map(([kind]) => kind).filter((kind) => accepted.has(kind))
}

/** Text key and values that explain a rejection. */
export function attachmentRejectionMessage(rejection: AttachmentRejection): {
  key: string
  values: Record<string, unknown>
} {
  switch (rejection.code) {
    case 'unsupported-model':
      return { key: 'model-doesnt-support-attachments', values: {} }
    case 'mime-not-allowed':
      return { key: 'attachment-type-not-supported', values: {} }
    case 'too-large':
      return {
        key: 'attachment-too-large',
        values: { size: formatAttachmentSize(rejection.maxFileSizeBytes) ?? '' },
      }
    case 'too-many':
      return { key: 'attachment-limit-reached', values: { count: rejection.maxFiles } }
    case 'mixed-mime':
      return { key: 'attachment-one-type-only', values: {} }
  }
}
