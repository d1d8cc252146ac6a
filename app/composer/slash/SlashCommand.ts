import type { Ref } from 'vue'

/** One row of the slash menu, with its texts already translated. */
export interface SlashCommand {
  id: string
  section: 'conversation' | 'actions' | 'preferences' | 'navigate' | 'settings'
  icon: string
  label: string
  description: string
  /** Additional search words, separated by spaces. */
  keywords: string
  /** Why the command can't run now. */
  disabledReason?: string
  /** The key labels of its shortcut. */
  keys?: string[]
  /** The current value of what it changes. */
  value?: string
  isDangerous?: boolean
  run: () => unknown
}

/** A composable, called each time the menu opens. */
export type SlashCommandSource = () => { commands: Readonly<Ref<SlashCommand[]>> }

export type SlashCommandLoader = () => Promise<SlashCommandSource>
