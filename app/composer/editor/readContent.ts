import { trimMessage } from '@api/trimMessage'
import type { JSONContent } from '@tiptap/core'
import type { ComposerMention } from '../ComposerSubmission'

const MENTION = '\0'
/** With the space that was written after it, unless it stands behind a word. */
const MENTION_GAP = /(?<!\S)\0 ?|\0/g

/** Extracts the text and the mentions of a document. */
export function readContent(document: JSONContent | null | undefined) {
  const mentions: ComposerMention[] = []

  function inline(node: JSONContent): string {
    if (node.type === 'text') return node.text ?? ''
    if (node.type === 'hardBreak') return '\n'
    if (node.type === 'mention') {
      const { id, label, company } = node.attrs ?? {}
      mentions.push({ id: String(id ?? ''), label: String(label || id || ''), company: company ?? null })
      return MENTION
    }
    return (node.content ?? []).map(inline).join('')
  }

  const text = (document?.content ?? []).map(inline).join('\n')
  return { text: trimMessage(text.replace(MENTION_GAP, '')), mentions }
}
