import type { AttachmentConstraints } from '../../api/records'

export type AttachmentRejection =
  | { code: 'unsupported-model' | 'mime-not-allowed' }
  | { code: 'too-large'; maxFileSizeBytes: number }
  | { code: 'mixed-mime'; expected: string }
  | { code: 'too-many'; maxFiles: number }

export interface TestedFile {
  mediaType: string
  sizeBytes: number | null
}

type Rules = AttachmentConstraints | null | undefined

/** Whatever a model allows, one message carries no more files. */
const ATTACHMENT_FILE_CAP = 10

export function effectiveMaxFiles({ maxFiles }: AttachmentConstraints): number {
  return Math.min(maxFiles, ATTACHMENT_FILE_CAP)
}

/** Why the file may not join the accepted ones, or null when it may. */
export function rejectAttachment(
  rules: Rules,
  accepted: readonly TestedFile[],
  { mediaType, sizeBytes }: TestedFile,
): AttachmentRejection | null {
  if (!rules) return { code: 'unsupported-model' }
  const { allowedMimeTypes, maxFileSizeBytes, requireSameMimeType } = rules
  if (!matchesAllowedMediaType(mediaType, allowedMimeTypes)) return { code: 'mime-not-allowed' }
  if (sizeBytes !== null && sizeBytes > maxFileSizeBytes) return { code: 'too-large', maxFileSizeBytes }
  const expected = accepted[0] && topLevelMediaType(accepted[0].mediaType)
  if (requireSameMimeType && expected && expected !== topLevelMediaType(mediaType)) {
    return { code: 'mixed-mime', expected }
  }
  const maxFiles = effectiveMaxFiles(rules)
  return accepted.length >= maxFiles ? { code: 'too-many', maxFiles } : null
}

/** Earlier files keep their places when a list is tested under new rules. */
export function partitionAttachments<File extends TestedFile>(rules: Rules, files: readonly File[]) {
  const accepted: File[] = []
  const rejected: { file: File; rejection: AttachmentRejection }[] = []
  for (const file of files) {
    const rejection = rejectAttachment(rules, accepted, file)
    if (rejection) rejected.push({ file, rejection })
    else accepted.push(file)
  }
  return { accepted, rejected }
}

export function normalizeMediaType(mediaType: string): string {
  return (mediaType.split(';')[0] ?? '').trim().toLowerCase()
}

export function matchesAllowedMediaType(mediaType: string, allowed: readonly string[]): boolean {
  const type = normalizeMediaType(mediaType)
  return allowed.map(normalizeMediaType).some((entry) => {
    if (entry === '*' || entry === '*/*') return true
    return entry.endsWith('/*') ? type.startsWith(entry.slice(0, -1)) : type === entry
  })
}

export function topLevelMediaType(mediaType: string): string {
  return normalizeMediaType(mediaType).split('/')[0] ?? ''
}
