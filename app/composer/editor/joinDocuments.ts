import type { JSONContent } from '@tiptap/core'
import { readContent } from './readContent'

/** Puts a message that returns below what is being typed. A second mention falls away: one message asks one model. */
export function joinDocuments(typed: JSONContent | null, returned: JSONContent | null): JSONContent | null {
  if (!typed?.content?.length || !returned?.content?.length) return returned ?? typed
  const isAsking = readContent(typed).mentions.length > 0
  return {
    ...typed,
    content: [...typed.content, ...(isAsking ? withoutMentions(returned.content) : returned.content)],
  }
}

const withoutMentions = (nodes: JSONContent[]): JSONContent[] =>
  nodes
    .filter(({ type }) => type !== 'mention')
    .map((node) => (node.content ? { ...node, content: withoutMentions(node.content) } : node))
