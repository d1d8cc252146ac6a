/** An editor document: nodes with text, mentions and children. */
export interface DraftDocument {
  type?: string
  text?: string
  attrs?: Record<string, unknown>
  content?: DraftDocument[]
  [field: string]: unknown
}

export interface ComposerDraftRecord {
  v: 1
  json: DraftDocument
  /** A plain preview. */
  text: string
  updatedAt: number
}

/** All drafts of all people on this device, by `uid:workspaceId:draftKey`. */
export type StoredDrafts = Record<string, unknown>

/** The draft of a conversation that doesn't exist yet. */
export const NEW_CHAT_DRAFT = 'new'

const MAX_PREVIEW = 200
const MAX_DRAFTS = 50

export const draftScope = (uid: string, workspaceId: string) => `${uid}:${workspaceId}:`

export function isDraftRecord(value: unknown): value is ComposerDraftRecord {
  const record = value as ComposerDraftRecord | null
  return (
    record?.v === 1 &&
    typeof record.text === 'string' &&
    typeof record.updatedAt === 'number' &&
    typeof record.json === 'object' &&
    record.json !== null
  )
}

export function draftOf(text: string): DraftDocument {
  const paragraph = (line: string) => ({
    type: 'paragraph',
    ...(line && { content: [{ type: 'text', text: line }] }),
  })
  return { type: 'doc', content: text.split('\n').map(paragraph) }
}

export function draftPreview(document: DraftDocument): string {
  const pieces: string[] = []
  const visit = (node: DraftDocument) => {
    if (node.type === 'text' && node.text) pieces.push(node.text)
    if (node.type === 'mention' && node.attrs?.label) pieces.push(`@${node.attrs.label}`)
    node.content?.forEach(visit)
  }
  visit(document)
  return pieces.join(' ').replace(/\s+/g, ' ').trim().slice(0, MAX_PREVIEW)
}

const hasMention = (node: DraftDocument): boolean =>
  node.type === 'mention' || !!node.content?.some(hasMention)

export const isEmptyDraftDocument = (document: DraftDocument | null) =>
  !document || (!draftPreview(document) && !hasMention(document))

/** The drafts after a write, with at most fifty of this scope; null when nothing changes. */
export function withDraft(
  drafts: StoredDrafts,
  scope: string,
  draftKey: string,
  json: DraftDocument | null,
  now: number,
): StoredDrafts | null {
  const key = scope + draftKey
  const stored = drafts[key]
  if (!json || isEmptyDraftDocument(json)) return withoutDrafts(drafts, (other) => other === key)
  if (isDraftRecord(stored) && JSON.stringify(stored.json) === JSON.stringify(json)) return null
  const record: ComposerDraftRecord = { v: 1, json, text: draftPreview(json), updatedAt: now }
  const written: StoredDrafts = { ...drafts, [key]: record }
  const age = (other: string) => (written[other] as Partial<ComposerDraftRecord> | null)?.updatedAt ?? 0
  const surplus = Object.keys(written)
    .filter((other) => other.startsWith(scope))
    .sort((a, b) => age(b) - age(a))
    .slice(MAX_DRAFTS)
  for (const other of surplus) delete written[other]
  return written
}

export function withoutDrafts(drafts: StoredDrafts, isGone: (key: string) => boolean): StoredDrafts | null {
  const kept = Object.entries(drafts).filter(([key]) => !isGone(key))
  return kept.length === Object.keys(drafts).length ? null : Object.fromEntries(kept)
}
