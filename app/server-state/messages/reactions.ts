import type { Reaction } from '@api/records'

export function reactionKey(reaction: Reaction): string {
  return `${reaction.reactorType}:${reaction.reactorId}:${reaction.emoji}`
}

/** A model's display name if it is in the catalogue. */
export function reactionReactorLabel(reaction: Reaction, modelDisplayName: string | null): string {
  return modelDisplayName || reaction.reactorName
}
