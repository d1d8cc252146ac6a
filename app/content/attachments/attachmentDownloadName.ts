import { sanitizeFileName } from '@/foundation/files/fileNames'
import type { PartAttachment } from './partAttachments'

/** The file's own name, else the one in its address, else what it is. */
export function attachmentDownloadName(
  { filename, url, kind }: Pick<PartAttachment, 'filename' | 'url' | 'kind'>,
  { type }: Pick<Blob, 'type'>,
): string {
  const name = sanitizeFileName(filename ?? nameInAddress(url) ?? '')
  if (name) return name
  const extension = /^[^/]+\/([^;+]+)/.exec(type)?.[1]?.trim()
  return `${kind}${extension ? `.${extension}` : ''}`
}

function nameInAddress(url: string): string | null {
  if (!/^(?:https?:|\/)/i.test(url) || !URL.canParse(url, 'https://files.invalid')) return null
  const segment = new URL(url, 'https://files.invalid').pathname.split('/').findLast((part) => part !== '')
  if (!segment?.includes('.')) return null
  try {
    return decodeURIComponent(segment)
  } catch {
    return segment
  }
}
