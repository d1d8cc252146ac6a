import { trimMessage } from '@api/trimMessage'
import type { JSONContent } from '@tiptap/core'
import type { ComposerMention } from '../ComposerSubmission'

/** Extracts the text and the mentions of a document. */
export function readContent(document: JSONContent | null | undefined) {
  const mentions: ComposerMention[] = []

  function inline(node: JSONContent): string {
    if (node.type === 'text') return node.text ?? ''
    if (node.type === 'hardBreak') return '\n'
    if (node.type === 'mention') {
      const { id, label, company } = node.attrs ?? {}
      mentions.push({ id: String(id ?? ''), label: String(label || id || ''), company: company ?? null })
      return ''
    }
    return (node.content ?? []).map(inline).join('')
  }

  const text = (document?.content ?? []).map(inline).join('\n')
  // The space after a leading mention isn't indentation.
  const startsWithMention = document?.content?.[0]?.content?.[0]?.type === 'mention'
  return { text: trimMessage(shrinkBlanks(startsWithMention ? text.replace(/^ /, '') : text)), mentions }
}

/** Collapses spaces, except indentation. */
const shrinkBlanks = (text: string) => text.replace(/(?<=\S)[^\S\n]{2,}/g, ' ')
