import { type Check, readStrictly } from '@api/checks'
import { type ServiceEvents, serviceEvents, streamPart } from '@api/events'
import { isProvisionalConversationId } from '../conversations/conversationIds'

/** The typed payload, or null if it is invalid. A provisional id can't come from the server. */
export function validateEvent<Name extends keyof ServiceEvents>(
  name: Name,
  raw: unknown,
): ServiceEvents[Name] | null {
  const payload = readStrictly(serviceEvents[name].payload as Check<ServiceEvents[Name]>, raw)
  const about = payload as { conversationId?: string; conversation?: { id: string } } | null
  return isProvisionalConversationId(about?.conversationId ?? about?.conversation?.id) ? null : payload
}

export const validateStreamPart = (raw: unknown) => readStrictly(streamPart, raw)
