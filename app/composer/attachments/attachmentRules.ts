import type { AttachmentConstraints } from '@api/records'
import { effectiveMaxFiles } from '@/models/catalogue/modelRecords'

export type AttachmentRejection =
  | { code: 'unsupported-model' | 'mime-not-allowed' }
  | { code: 'too-large'; maxFileSizeBytes: number }
  | { code: 'mixed-mime'; expected: string }
  | { code: 'too-many'; maxFiles: number }

export interface TestedFile {
  /** Empty if a stored file's type is unknown. The service has accepted it before. */
  mediaType: string
  sizeBytes: number | null
}

export interface AttachmentEligibility {
  eligible: boolean
  rejection: AttachmentRejection | null
}

type Rules = AttachmentConstraints | null | undefined

const ELIGIBLE: AttachmentEligibility = { eligible: true, rejection: null }
const refused = (rejection: AttachmentRejection): AttachmentEligibility => ({ eligible: false, rejection })

/** A model without rules takes no files. */
export const supportsAttachments = (rules: Rules): rules is AttachmentConstraints => !!rules

/** Looks at the file alone. */
export function checkAttachmentFile(
  rules: Rules,
  { mediaType, sizeBytes }: TestedFile,
): AttachmentEligibility {
  if (!supportsAttachments(rules)) return refused({ code: 'unsupported-model' })
  const { allowedMimeTypes, maxFileSizeBytes = Number.POSITIVE_INFINITY } = rules
  if (mediaType && !matchesAllowedMediaType(mediaType, allowedMimeTypes))
    return refused({ code: 'mime-not-allowed' })
  const isTooLarge = sizeBytes !== null && sizeBytes > maxFileSizeBytes
  return isTooLarge ? refused({ code: 'too-large', maxFileSizeBytes }) : ELIGIBLE
}

/** Whether the file may join the accepted ones. */
export function checkAttachment(
  rules: Rules,
  accepted: readonly TestedFile[],
  file: TestedFile,
): AttachmentEligibility {
  const alone = checkAttachmentFile(rules, file)
  if (!rules || !alone.eligible) return alone
  const expected = accepted[0] && topLevelMediaType(accepted[0].mediaType)
  if (rules.requireSameMimeType && expected && expected !== topLevelMediaType(file.mediaType)) {
    return refused({ code: 'mixed-mime', expected })
  }
  const maxFiles = effectiveMaxFiles(rules)
  return accepted.length >= maxFiles ? refused({ code: 'too-many', maxFiles }) : ELIGIBLE
}

/** Checks a list against new rules. Earlier files take precedence. */
export function partitionAttachments<File extends TestedFile>(rules: Rules, files: readonly File[]) {
  const accepted: File[] = []
  const rejected: { file: File; rejection: AttachmentRejection }[] = []
  for (const file of files) {
    const { rejection } = checkAttachment(rules, accepted, file)
    if (rejection) rejected.push({ file, rejection })
    else accepted.push(file)
  }
  return { accepted, rejected }
}

/** Adds new files that are allowed and silently drops the rest. */
export function mergeAttachments<File extends TestedFile & { id: string }>(
  rules: Rules,
  current: readonly File[],
  additions: readonly File[],
) {
  const next = [...current]
  for (const file of additions) {
    const isKnown = next.some(({ id }) => id === file.id)
    if (!isKnown && checkAttachment(rules, next, file).eligible) next.push(file)
  }
  return { next, added: next.slice(current.length) }
}

/** Groups rejected files by reason, for one notice each. */
export function groupAttachmentRejections(
  refusals: readonly { name: string; rejection: AttachmentRejection }[],
) {
  const groups = new Map<string, { names: string[]; rejection: AttachmentRejection }>()
  for (const { name, rejection } of refusals) {
    const group = groups.get(rejection.code)
    if (group) group.names.push(name)
    else groups.set(rejection.code, { names: [name], rejection })
  }
  return [...groups.values()]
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
