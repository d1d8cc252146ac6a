import { computed } from 'vue'
import { useRoute } from 'vue-router'
import type { SlashCommand } from '@/composer/slash/SlashCommand'
import { translate } from '@/foundation/i18n/i18n'
import { surfaceOfRoute } from '@/foundation/navigation/conversationRoutes'
import { useChordLabels } from '@/foundation/shortcuts/useChordLabels'
import { useKeyboardShortcuts } from '@/foundation/shortcuts/useKeyboardShortcuts'
import type { CommandEntry } from './CommandEntry'
import { useActionCommands } from './useActionCommands'
import { useConversationCommands } from './useConversationCommands'
import { useNavigationCommands } from './useNavigationCommands'
import { usePreferenceCommands } from './usePreferenceCommands'
import { useSettingsCommands } from './useSettingsCommands'

/** The commands that the current page offers in the composer's slash menu. */
export function useSlashCommands() {
  const route = useRoute()
  const { chordFor } = useKeyboardShortcuts()
  const { labels } = useChordLabels()
  const sections = [
    ['actions', useActionCommands()],
    ['conversation', useConversationCommands()],
    ['preferences', usePreferenceCommands()],
    ['navigate', useNavigationCommands()],
    ['settings', useSettingsCommands()],
  ] as const

  const isOffered = ({ surface }: CommandEntry) => !surface || surface === surfaceOfRoute(route)

  function toCommand(entry: CommandEntry, section: SlashCommand['section']): SlashCommand {
    const { labelKey, descriptionKey, reason, shortcut, surface: _, ...shared } = entry
    return {
      ...shared,
      section,
      label: translate(labelKey ?? `slash-commands.${entry.id}`),
      description: translate(descriptionKey ?? `slash-commands.${entry.id}-description`),
      disabledReason: reason ? translate(`slash-commands.reason-${reason}`) : undefined,
      keys: shortcut ? labels(chordFor(shortcut)) : undefined,
    }
  }

  const commands = computed(() =>
    sections.flatMap(([section, entries]) =>
      entries.value.filter(isOffered).map((entry) => toCommand(entry, section)),
    ),
  )
  return { commands }
}
