import { isNonEmptyText } from './checks'
import type { Reaction } from './records'

/** The tool with which an assistant reacts to a message. */
export const REACTION_TOOL_NAME = 'react_to_message'

const REACTION_EMOJI = ['👍', '👎', '❤️', '😂', '😮', '😢', '🎉', '🔥', '👏', '🙏', '🤔', '👀', '🚀', '💯']

export function isReactionEmoji(text: unknown): text is string {
  return typeof text === 'string' && REACTION_EMOJI.includes(text)
}

const REACTOR_TYPES: ReadonlySet<string> = new Set(['MODEL', 'USER'])

export function parseReaction(raw: unknown): Reaction | null {
  if (typeof raw !== 'object' || raw === null) return null
  const { emoji, reactorType, reactorId, reactorName, reactedAt } = raw as Record<string, unknown>
  if (!isReactionEmoji(emoji)) return null
  if (!isNonEmptyText(reactorType) || !REACTOR_TYPES.has(reactorType)) return null
  if (!isNonEmptyText(reactorId)) return null
  if (!isNonEmptyText(reactedAt) || Number.isNaN(Date.parse(reactedAt))) return null
  return {
    emoji,
    reactorType: reactorType as Reaction['reactorType'],
    reactorId,
    reactorName: isNonEmptyText(reactorName) ? reactorName : reactorId,
    reactedAt,
  }
}

/** Leaves out what can't be shown, such as an emoji that is newer than this client. */
export function readReactions(reactions: unknown): Reaction[] {
  if (!Array.isArray(reactions)) return []
  return reactions.map(parseReaction).filter((reaction) => reaction !== null)
}
