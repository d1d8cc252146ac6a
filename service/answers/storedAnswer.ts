/*
 * Rebuilds one answer from its buffered stream: text deltas are joined per block, other kept parts
 * stay in stream order, and a tool call is left out once its outcome, which carries the input as
 * well, is in the buffer.
 */
import { type ContentPart, KEPT_PART_TYPES, type StreamPart } from '../../api/content'

/** Converts a streamed answer to the stored one: whole texts, without reasoning. */
export function toStoredAnswer(buffer: StreamPart[]): { content: string; contentParts: ContentPart[] } {
  // Collected before the loop because a call comes earlier in the stream than its outcome.
  const answered = new Set(buffer.filter(isToolOutcome).map((part) => part.toolCallId))
  const texts = new Map<unknown, { type: 'text'; text: string }>()
  const contentParts: ContentPart[] = []
  for (const { seq, ...part } of buffer) {
    if (part.type === 'text-start') {
      const text = { type: 'text' as const, text: '' }
      // The map and the list hold the same object, so later deltas fill the part already in place.
      texts.set(part.id, text)
      contentParts.push(text)
    } else if (part.type === 'text-delta') {
      texts.get(part.id)!.text += part.text
    } else if (
      KEPT_PART_TYPES.has(part.type) &&
      !(part.type === 'tool-call' && answered.has(part.toolCallId))
    ) {
      contentParts.push(part as ContentPart)
    }
  }
  const paragraphs = [...texts.values()].map(({ text }) => text).filter((text) => text.trim())
  return { content: paragraphs.join('\n\n'), contentParts }
}

const isToolOutcome = ({ type }: StreamPart) => type === 'tool-result' || type === 'tool-error'
