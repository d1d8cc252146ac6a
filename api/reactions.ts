/** The tool with which an assistant reacts to a message. */
export const REACTION_TOOL_NAME = 'react_to_message'

const REACTION_EMOJI = ['👍', '👎', '❤️', '😂', '😮', '😢', '🎉', '🔥', '👏', '🙏', '🤔', '👀', '🚀', '💯']

export function isReactionEmoji(text: unknown): text is string {
  return typeof text === 'string' && REACTION_EMOJI.includes(text)
}
