import type { ComposerMention, ComposerSubmission, SubmittedAttachment } from '@/composer/ComposerSubmission'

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
  /** Of a kept text: where it stood. */
  origin?: DraftOrigin
  /** Of a correction: when the question was stored. */
  questionTime?: string
}

export interface DraftOrigin {
  workspace?: string
  title?: string
  conversationId?: string
}

/** Where a draft belongs. */
export interface DraftPlace {
  uid: string
  /** Empty for a new chat if its workspace is unknown. */
  workspaceId: string
  /**
   * A conversation's id, or the name of a page's new conversation. A correction has
   * `<conversation>/<message>`, a kept text `kept/<id>`.
   */
  key: string
}

export interface ComposerDraftRecord extends Partial<Draft> {
  v: 1
  json: DraftDocument
  /** A plain preview. */
  text: string
  updatedAt: number
}

/** All drafts of all people on this device, by `uid:workspaceId:key`. */
export type StoredDrafts = Record<string, unknown>

/** The draft of a conversation that doesn't exist yet. */
export const NEW_CHAT_DRAFT = 'new'

/** Stands for a workspace in the places of the laboratory's texts, which belong to none. */
export const LABORATORY = 'laboratory'

const KEPT_PREFIX = 'kept/'
const MAX_PREVIEW = 200

export const recordKeyOf = ({ uid, workspaceId, key }: DraftPlace) => `${uid}:${workspaceId}:${key}`

export const isSamePlace = (a: DraftPlace, b: DraftPlace) => recordKeyOf(a) === recordKeyOf(b)

export function placeOf(recordKey: string): DraftPlace {
  const [uid = '', workspaceId = '', ...key] = recordKey.split(':')
  return { uid, workspaceId, key: key.join(':') }
}

/** A kept text belongs to no workspace. It lost its place there, or gave it to another text. */
export const newKeptPlace = (uid: string, id: string = crypto.randomUUID()): DraftPlace => ({
  uid,
  workspaceId: '',
  key: KEPT_PREFIX + id,
})
/** Of a text whose place is taken away. All windows name it alike, so that together they keep it once. */
export const lostPlaceOf = ({ uid, workspaceId, key }: DraftPlace) =>
  newKeptPlace(uid, `${workspaceId}/${key.replace('~', '/')}`)
export const isKept = ({ key }: DraftPlace) => key.startsWith(KEPT_PREFIX)

export const correctionKey = (conversationId: string, messageId: string) => `${conversationId}/${messageId}`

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

/** The document after a key was pressed at its end. */
export function withKey(document: DraftDocument | null, key: string): DraftDocument {
  const [paragraph = {}, ...before] = (document ?? draftOf('')).content?.toReversed() ?? []
  const nodes = paragraph.content ?? []
  const last = nodes.at(-1)?.type === 'text' ? nodes.at(-1) : undefined
  const text = key === 'Backspace' ? (last?.text ?? '').slice(0, -1) : (last?.text ?? '') + key
  const content = [...(last ? nodes.slice(0, -1) : nodes), ...(text ? [{ ...last, type: 'text', text }] : [])]
  return { type: 'doc', content: [...before.toReversed(), { type: 'paragraph', ...paragraph, content }] }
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

interface SentText {
  content: string
  mention?: ComposerMention
  attachments: readonly SubmittedAttachment[]
  kind?: 'message' | 'asking-ai'
}

/** The draft that a message was, for editing it again. */
export const draftOfMessage = ({ content, mention, attachments, kind }: SentText): Draft => ({
  json: draftOf(content, mention),
  files: attachments,
  ...(kind === 'message' && { isComment: true }),
})

interface Submission extends Pick<ComposerSubmission, 'attachments' | 'asking'> {
  json: DraftDocument | null
}

/** The draft that a queued message was. */
export const draftOfSubmission = ({ json, attachments, asking }: Submission): Draft => ({
  json,
  files: attachments,
  isComment: !asking,
})

const hasMention = (node: DraftDocument): boolean =>
  node.type === 'mention' || !!node.content?.some(hasMention)

const isEmptyDocument = (document: DraftDocument | null) =>
  !document || (!draftPreview(document) && !hasMention(document))

export const isEmptyDraft = ({ json, files }: Draft) => files.length === 0 && isEmptyDocument(json)

export function isSameDraft(a: Draft, b: Draft) {
  const contentOf = ({ json, files, origin, isComment = false }: Draft) =>
    JSON.stringify([json, files, origin, isComment])
  return contentOf(a) === contentOf(b)
}

export function draftAt(drafts: StoredDrafts, place: DraftPlace): Draft {
  const record = drafts[recordKeyOf(place)]
  if (!isDraftRecord(record)) return { json: null, files: [] }
  const { json, files = [], isComment, origin, questionTime } = record
  return {
    json: json.content ? json : null,
    files,
    ...(isComment && { isComment }),
    ...(origin && { origin }),
    ...(questionTime && { questionTime }),
  }
}

/** Returns the same object if nothing changes. */
export function withDraft(drafts: StoredDrafts, place: DraftPlace, draft: Draft, now: number): StoredDrafts {
  const key = recordKeyOf(place)
  if (isEmptyDraft(draft)) return withoutDrafts(drafts, (other) => other === key)
  if (JSON.stringify(draftAt(drafts, place)) === JSON.stringify(draft)) return drafts
  const json = draft.json ?? { type: 'doc' }
  const record: ComposerDraftRecord = { v: 1, ...draft, json, text: draftPreview(json), updatedAt: now }
  return { ...drafts, [key]: record }
}

interface Move {
  from: DraftPlace
  /** Must be free. */
  to: DraftPlace
  /** For a kept text. */
  origin?: DraftOrigin
}

export function withMovedDraft(drafts: StoredDrafts, { from, to, origin }: Move): StoredDrafts {
  const left = withoutDrafts(drafts, (key) => key === recordKeyOf(from))
  const moved = { ...draftAt(drafts, from), origin }
  return left === drafts ? drafts : withDraft(left, to, moved, writtenAt(drafts, from))
}

/** When the draft was written. Moving it changes nothing. */
export function writtenAt(drafts: StoredDrafts, place: DraftPlace): number {
  const record = drafts[recordKeyOf(place)]
  return isDraftRecord(record) ? record.updatedAt : 0
}

export function withoutDrafts(drafts: StoredDrafts, isGone: (key: string) => boolean): StoredDrafts {
  const kept = Object.entries(drafts).filter(([key]) => !isGone(key))
  return kept.length === Object.keys(drafts).length ? drafts : Object.fromEntries(kept)
}
