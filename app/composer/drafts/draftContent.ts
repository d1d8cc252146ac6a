import type { SendSnapshot, UploadedAttachment } from '@/server-state/sending/sendSnapshot'
import type { ComposerMention, ComposerSubmission } from '../ComposerSubmission'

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
  files: readonly UploadedAttachment[]
  /** For the other members, not for a model. */
  isComment?: boolean
  /** Of a correction: when the question was stored. */
  questionTime?: string
}

const MAX_PREVIEW = 200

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

/** The draft that a message was, for editing it again. */
export const draftOfMessage = ({ content, mention, attachments, kind }: SendSnapshot): Draft => ({
  json: draftOf(content, mention),
  files: attachments,
  ...(kind === 'message' && { isComment: true }),
})

/** The draft that a queued message was. */
export const draftOfSubmission = ({ json, attachments, asking }: ComposerSubmission): Draft => ({
  json,
  files: attachments,
  isComment: !asking,
})

const hasMention = (node: DraftDocument): boolean =>
  node.type === 'mention' || !!node.content?.some(hasMention)

const isEmptyDocument = (document: DraftDocument | null) =>
  !document || (!draftPreview(document) && !hasMention(document))

export const isEmptyDraft = ({ json, files }: Draft) => files.length === 0 && isEmptyDocument(json)
