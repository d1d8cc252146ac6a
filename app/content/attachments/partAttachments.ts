import { withoutForbiddenCharacters } from '@/foundation/files/fileNames'
import { deletedFiles } from '@/server-state/assets/localPictures'
import { isRecord, textOf } from '../parts/partFields'

export interface PartAttachment {
  key: string
  kind: 'image' | 'file'
  url: string
  mediaType: string | null
  filename: string | null
}

const ATTACHMENT_EXPIRY_MS = 30 * 24 * 60 * 60 * 1000
/** Shorter strings are more likely an invalid URL than an image. */
const MIN_BARE_BASE64_LENGTH = 64

export function attachmentsFromParts(parts: unknown): PartAttachment[] {
  if (!Array.isArray(parts)) return []
  return parts.flatMap((part, index) => attachmentFromPart(part, String(index)) ?? [])
}

export function attachmentFromPart(part: unknown, key: string): PartAttachment | null {
  if (!isRecord(part)) return null
  const type = textOf(part.type).trim()
  if (type !== 'image' && type !== 'file') return null
  const mediaType = textOf(part.mediaType).trim() || null
  const url = attachmentUrl(textOf(type === 'image' ? part.image : part.data).trim(), mediaType)
  if (!url || deletedFiles.has(attachmentStemFromUrl({ url }) ?? '')) return null
  const kind = type === 'image' || /^image\//i.test(mediaType ?? '') ? 'image' : 'file'
  return {
    key,
    kind,
    url,
    mediaType,
    filename: withoutForbiddenCharacters(textOf(part.filename).trim()) || null,
  }
}

/** The name of a stored file without its extension, which is the id of the upload. */
export function attachmentStemFromUrl({ url }: Pick<PartAttachment, 'url'>): string | null {
  const name = pathOf(url)
    ?.split('/')
    .findLast((segment) => segment !== '')
  if (!name) return null
  const dot = name.lastIndexOf('.')
  return (dot > 0 ? name.slice(0, dot) : name).trim() || null
}

export function isAttachmentExpired(
  { url }: Pick<PartAttachment, 'url'>,
  createdAt: string,
  now = Date.now(),
): boolean {
  return /^https?:/i.test(url) && now - Date.parse(createdAt) > ATTACHMENT_EXPIRY_MS
}

function attachmentUrl(source: string, mediaType: string | null): string | null {
  if (/^(?:https?:|blob:|data:|\/)/i.test(source)) return source
  const isBase64 = source.length >= MIN_BARE_BASE64_LENGTH && /^[a-z\d+/\s]+={0,2}$/i.test(source)
  return mediaType && isBase64 ? `data:${mediaType};base64,${source.replace(/\s/g, '')}` : null
}

function pathOf(url: string): string | null {
  if (url.startsWith('/')) return url.split(/[?#]/, 1)[0] ?? null
  return /^https?:/i.test(url) && URL.canParse(url) ? new URL(url).pathname : null
}
