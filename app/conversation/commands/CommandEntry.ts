import type { SlashCommand } from '@/composer/slash/SlashCommand'
import type { ConversationSurface } from '@/foundation/navigation/conversationRoutes'

/** A command's definition. */
export interface CommandEntry
  extends Pick<SlashCommand, 'id' | 'icon' | 'keywords' | 'value' | 'isDangerous' | 'run'> {
  /** `slash-commands.<id>` unless given. */
  labelKey?: string
  /** `slash-commands.<id>-description` unless given. */
  descriptionKey?: string
  /** Completes the text key `slash-commands.reason-`. */
  reason?: string | null
  /** The id of the keyboard shortcut that does the same. */
  shortcut?: string
  /** The only surface that offers it. */
  surface?: ConversationSurface
}
