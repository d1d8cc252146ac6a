import { isReactionEmoji } from '@api/reactions'
import type { Reaction } from '@api/records'

const REACTOR_TYPES: ReadonlySet<string> = new Set(['MODEL', 'USER'])

export function parseReaction(raw: unknown): Reaction | null {
  if (typeof raw !== 'object' || raw === null) return null
  const { emoji, reactorType, reactorId, reactorName, reactedAt } = raw as Record<string, unknown>
  if (!isReactionEmoji(emoji)) return null
  if (!isText(reactorType) || !REACTOR_TYPES.has(reactorType)) return null
  if (!isText(reactorId)) return null
  if (!isText(reactedAt) || Number.isNaN(Date.parse(reactedAt))) return null
  return {
    emoji,
    reactorType: reactorType as Reaction['reactorType'],
    reactorId,
    reactorName: isText(reactorName) ? reactorName : reactorId,
    reactedAt,
  }
}

export function normalizeReactions(reactions: unknown): Reaction[] {
  if (!Array.isArray(reactions)) return []
  return reactions.map(parseReaction).filter((reaction) => reaction !== null)
}

export function reactionKey(reaction: Reaction): string {
  return `${reaction.reactorType}:${reaction.reactorId}:${reaction.emoji}`
}

/** A model's display name if it is in the catalogue. */
export function reactionReactorLabel(reaction: Reaction, modelDisplayName: string | null): string {
  return modelDisplayName || reaction.reactorName
}

function isText(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== ''
}
