import type { ComposerMention, SubmittedAttachment } from '@/composer/ComposerSubmission'
import { joinDocuments } from '@/composer/editor/joinDocuments'
import { readContent } from '@/composer/editor/readContent'

/** An editor document: nodes with text, mentions and children. */
export interface DraftDocument {
  type?: string
  text?: string
  attrs?: Record<string, unknown>
  content?: DraftDocument[]
  [field: string]: unknown
}

/** The content of a composer. */
export interface Draft {
  json: DraftDocument | null
  files: readonly SubmittedAttachment[]
  /** For the other members, not for a model. */
  isComment?: boolean
  /** Messages that came back unconfirmed and may have been stored after all. */
  unsent?: readonly UnconfirmedMessage[]
}

export interface UnconfirmedMessage {
  content: string
  attachmentIds: readonly string[]
  sentAt: string
}

/** Where a draft belongs. */
export interface DraftPlace {
  uid: string
  /** Empty for a new chat if its workspace is unknown. */
  workspaceId: string
  /** A conversation's id, or the name of a page's new conversation. */
  key: string
}

export interface ComposerDraftRecord {
  v: 1
  json: DraftDocument
  files?: readonly SubmittedAttachment[]
  isComment?: boolean
  unsent?: readonly UnconfirmedMessage[]
  /** A plain preview. */
  text: string
  updatedAt: number
}

/** All drafts of all people on this device, by `uid:workspaceId:key`. */
export type StoredDrafts = Record<string, unknown>

/** The draft of a conversation that doesn't exist yet. */
export const NEW_CHAT_DRAFT = 'new'

const MAX_PREVIEW = 200
const MAX_DRAFTS = 50

export const draftScope = (uid: string, workspaceId: string) => `${uid}:${workspaceId}:`
export const recordKeyOf = ({ uid, workspaceId, key }: DraftPlace) => draftScope(uid, workspaceId) + key

export function placeOf(recordKey: string): DraftPlace {
  const [uid = '', workspaceId = '', ...key] = recordKey.split(':')
  return { uid, workspaceId, key: key.join(':') }
}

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

export function draftOf(text: string, mention?: ComposerMention): DraftDocument {
  const paragraph = (line: string): DraftDocument => ({
    type: 'paragraph',
    ...(line && { content: [{ type: 'text', text: line }] }),
  })
  const [first = '', ...others] = text.split('\n')
  const opening = mention ? paragraph(` ${first}`) : paragraph(first)
  if (mention) opening.content!.unshift({ type: 'mention', attrs: { ...mention } })
  return { type: 'doc', content: [opening, ...others.map(paragraph)] }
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

const isEmptyDocument = (document: DraftDocument | null) =>
  !document || (!draftPreview(document) && !hasMention(document))

export const isEmptyDraft = ({ json, files }: Draft) => files.length === 0 && isEmptyDocument(json)

export const isSameDraft = (a: Draft, b: Draft) =>
  JSON.stringify([a.json, a.files]) === JSON.stringify([b.json, b.files])

/** Appends one draft to another. */
export const joinDrafts = (first: Draft, second: Draft): Draft => ({
  json: isEmptyDocument(second.json) ? first.json : joinDocuments(first.json, second.json),
  files: [...first.files, ...second.files.filter(({ id }) => !first.files.some((file) => file.id === id))],
  isComment: (isEmptyDraft(second) ? first : second).isComment,
  unsent: [...(first.unsent ?? []), ...(second.unsent ?? [])],
})

/** Removes a message that has arrived from the draft, unless it was edited. */
export function withoutArrived(
  { json, files, isComment, unsent = [] }: Draft,
  arrived: UnconfirmedMessage,
): Draft {
  const content = json?.content ?? []
  const length = arrived.content.split('\n').length
  const textAt = (start: number) =>
    readContent({ type: 'doc', content: content.slice(start, start + length) }).text
  const start = content.findIndex((_, index) => textAt(index) === arrived.content)
  const left = { json, files, isComment, unsent: unsent.filter((other) => other !== arrived) }
  if (start < 0) return left
  const rest = content.toSpliced(start, length)
  return {
    ...left,
    json: rest.length ? { ...json, content: rest } : null,
    files: files.filter(({ id }) => !arrived.attachmentIds.includes(id)),
  }
}

export function draftAt(drafts: StoredDrafts, place: DraftPlace): Draft {
  const record = drafts[recordKeyOf(place)]
  return isDraftRecord(record)
    ? {
        json: record.json.content ? record.json : null,
        files: [...(record.files ?? [])],
        ...(record.isComment && { isComment: true }),
        ...(record.unsent && { unsent: record.unsent }),
      }
    : { json: null, files: [] }
}

/** Writes a draft, keeping at most fifty per workspace. Returns the same object if nothing changes. */
export function withDraft(drafts: StoredDrafts, place: DraftPlace, draft: Draft, now: number): StoredDrafts {
  const key = recordKeyOf(place)
  if (isEmptyDraft(draft)) return withoutDrafts(drafts, (other) => other === key)
  if (JSON.stringify(draftAt(drafts, place)) === JSON.stringify(draft)) return drafts
  const json = draft.json ?? { type: 'doc' }
  const record: ComposerDraftRecord = {
    v: 1,
    json,
    ...(draft.files.length && { files: draft.files }),
    ...(draft.isComment && { isComment: true }),
    ...(draft.unsent?.length && { unsent: draft.unsent }),
    text: draftPreview(json),
    updatedAt: now,
  }
  const written: StoredDrafts = { ...drafts, [key]: record }
  const age = (other: string) => (written[other] as Partial<ComposerDraftRecord> | null)?.updatedAt ?? 0
  const surplus = Object.keys(written)
    .filter((other) => other.startsWith(draftScope(place.uid, place.workspaceId)))
    .sort((a, b) => age(b) - age(a))
    .slice(MAX_DRAFTS)
  for (const other of surplus) delete written[other]
  return written
}

/** Moves a draft, appending it to one that is already there. */
export function withMovedDraft(drafts: StoredDrafts, from: DraftPlace, to: DraftPlace, now: number) {
  const moved = draftAt(drafts, from)
  if (isEmptyDraft(moved) || recordKeyOf(from) === recordKeyOf(to)) return drafts
  const joined = withDraft(drafts, to, joinDrafts(draftAt(drafts, to), moved), now)
  return withoutDrafts(joined, (key) => key === recordKeyOf(from))
}

export function withoutDrafts(drafts: StoredDrafts, isGone: (key: string) => boolean): StoredDrafts {
  const kept = Object.entries(drafts).filter(([key]) => !isGone(key))
  return kept.length === Object.keys(drafts).length ? drafts : Object.fromEntries(kept)
}
