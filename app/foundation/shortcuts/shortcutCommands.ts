import { parseChord, type ShortcutChord } from './shortcutChord'

export interface ShortcutCommand {
  id: string
  label: string
  description?: string
  section: 'core' | 'navigation'
  icon: string
  defaultChord: ShortcutChord
  worksWhileTyping: boolean
  /** Neither listed nor customisable. */
  hidden: boolean
}

interface Extra {
  section?: ShortcutCommand['section']
  label?: string
  description?: string
  quietWhileTyping?: boolean
  hidden?: boolean
}

const command = (id: string, chord: string, icon: string, extra: Extra = {}): ShortcutCommand => ({
  id,
  label: extra.label ?? id,
  description: extra.quietWhileTyping ? 'not-while-typing' : extra.description,
  section: extra.section ?? 'core',
  icon,
  defaultChord: parseChord(chord)!,
  worksWhileTyping: !extra.quietWhileTyping,
  hidden: extra.hidden ?? false,
})

const quietWhileTyping = true
const section = 'navigation'

/** The first one whose chord matches an event wins. */
export const SHORTCUT_COMMANDS = [
  command('new-chat', 'Ctrl+Shift+KeyO', 'icon-[solar--pen-new-square-linear]'),
  command('toggle-sidebar', 'Ctrl+KeyB', 'icon-[solar--sidebar-minimalistic-linear]', { quietWhileTyping }),
  command('open-settings', 'Ctrl+Comma', 'icon-[solar--settings-linear]'),
  command('search-conversations', 'Ctrl+KeyK', 'icon-[solar--magnifer-linear]'),
  command('delete-conversation', 'Ctrl+Shift+Backspace', 'icon-[solar--trash-bin-trash-linear]', {
    label: 'delete-current-conversation',
  }),
  command('toggle-theme', 'Ctrl+Alt+Shift+KeyT', 'icon-[solar--moon-linear]', { quietWhileTyping }),
  command('toggle-language', 'Ctrl+Alt+Shift+KeyL', 'icon-[solar--global-linear]', { quietWhileTyping }),
  command('jump-to-recent-chat', 'Ctrl', 'icon-[solar--chat-dots-linear]', {
    section,
    description: 'jump-to-recent-chat-hint',
  }),
  command('previous-conversation', 'Ctrl+Alt+ArrowUp', 'icon-[solar--arrow-up-linear]', { section }),
  command('next-conversation', 'Ctrl+Alt+ArrowDown', 'icon-[solar--arrow-down-linear]', { section }),
  command('open-playground', 'Ctrl+Alt+Shift+KeyP', 'icon-[solar--code-square-linear]', {
    quietWhileTyping,
    hidden: true,
  }),
]

export const SHORTCUT_SECTIONS = [
  { id: 'core', title: 'core-actions' },
  { id: 'navigation', title: 'navigation' },
] as const

export const shortcutCommandById = (id: string) => SHORTCUT_COMMANDS.find((command) => command.id === id)
