import type { TranscriptMessage } from '@/conversation/transcript-rows/transcriptRows'
import { revise, toFixtureMessage } from './fixtureMessage'

export type Mutation = (messages: TranscriptMessage[], now: number) => TranscriptMessage[]

const SLIDE_BY = 3
const EXTRA_PARAGRAPH = "Reshaped: an extra paragraph that changes this row's height."

/** What may happen to a conversation while its reader is elsewhere. */
export const MUTATIONS: Record<string, Mutation> = {
  Append(messages, now) {
    const last = messages.at(-1)
    if (!last) return messages
    const id = `${last.id}-appended-${messages.length}`
    const content = 'A message that arrived while you were away.'
    return [...messages, toFixtureMessage({ id, role: 'USER', askFrom: last.askFrom, content, time: now })]
  },

  Slide(messages, now) {
    if (messages.length <= SLIDE_BY) return messages
    const { id, role, askFrom } = messages.at(-1)!
    const added = Array.from({ length: SLIDE_BY }, (_, index) =>
      toFixtureMessage({
        id: `${id}-slid-${messages.length}-${index}`,
        role,
        askFrom,
        content: `Slid in #${index + 1}`,
        time: now + index * 1000,
      }),
    )
    return [...messages.slice(SLIDE_BY), ...added]
  },

  Reshape: (messages) => messages.map((message, index) => (index % 4 === 0 ? reshape(message) : message)),
}

function reshape(message: TranscriptMessage): TranscriptMessage {
  const content = `${message.content}\n\n${EXTRA_PARAGRAPH}`
  // An answer with a text part shows that part instead of its content.
  const contentParts = message.contentParts.map((part) =>
    part.type === 'text' ? { ...part, text: content } : part,
  )
  return revise(message, { content, contentParts })
}
