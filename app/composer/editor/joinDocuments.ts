import type { JSONContent } from '@tiptap/core'
import { readContent } from './readContent'

/** Joins two documents. Removes a second mention, since a message can only ask one model. */
export function joinDocuments(first: JSONContent | null, second: JSONContent | null): JSONContent | null {
  if (!first?.content?.length || !second?.content?.length) return second ?? first
  const isAsking = readContent(first).mentions.length > 0
  return {
    ...first,
    content: [...first.content, ...(isAsking ? withoutMentions(second.content) : second.content)],
  }
}

const withoutMentions = (nodes: JSONContent[]): JSONContent[] =>
  nodes
    .filter(({ type }) => type !== 'mention')
    .map((node) => (node.content ? { ...node, content: withoutMentions(node.content) } : node))
