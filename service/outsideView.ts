import type { ContentPart } from '../api/content'
import type { Message } from '../api/records'

/** Other tools read and write what only members know, such as a Brain. */
const PUBLIC_TOOLS = new Set(['webSearch'])

/** What somebody outside the workspace may see of a conversation. Whatever leaves it starts from here. */
export const forOutsiders = (messages: Message[]): Message[] =>
  messages.filter(isForOutsiders).map((message) => ({
    ...message,
    contentParts: message.contentParts.filter(isPublic),
  }))

/** A message that asks no model is a comment for the members. An answer is empty until it has ended. */
const isForOutsiders = (message: Message) =>
  message.role === 'USER' ? message.askFrom !== null : message.content || message.contentParts.length > 0

const isPublic = (part: ContentPart) => !('toolName' in part) || PUBLIC_TOOLS.has(part.toolName)
