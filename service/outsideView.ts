import type { ContentPart } from '../api/content'
import type { ConversationShare, Message } from '../api/records'

type Outgoing = Message | ConversationShare['messages'][number]

/** Other tools read and write what only members know, such as a Brain. */
const PUBLIC_TOOLS = new Set(['webSearch'])

/** Filters messages for people outside the workspace. Used for everything that is shared or exported. */
export const forOutsiders = <Sent extends Outgoing>(messages: Sent[]): Sent[] =>
  messages.filter(isForOutsiders).map((message) => ({
    ...message,
    contentParts: message.contentParts.filter(isPublic),
  }))

/** Excludes comments to members and unfinished answers. */
function isForOutsiders(message: Outgoing) {
  if (message.role !== 'USER') return message.content || message.contentParts.length > 0
  return ('askFrom' in message ? message.askFrom : message.modelName) !== null
}

const isPublic = (part: ContentPart) => !('toolName' in part) || PUBLIC_TOOLS.has(part.toolName)
