/** The tool with which an assistant reacts to a message. */
export const REACTION_TOOL_NAME = 'react_to_message'

export const REACTION_EMOJI = ['👍', '❤️', '😂', '🎉', '🤔', '👀', '🙏', '🔥', '👎', '😢'] as const
export type ReactionEmoji = (typeof REACTION_EMOJI)[number]

export function isReactionEmoji(text: unknown): text is ReactionEmoji {
  return (REACTION_EMOJI as readonly unknown[]).includes(text)
}
