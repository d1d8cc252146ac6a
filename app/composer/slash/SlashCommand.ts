import type { Ref } from 'vue'

/** One row of the slash menu, with its texts already translated. */
export interface SlashCommand {
  id: string
  section: 'conversation' | 'actions' | 'preferences' | 'navigate' | 'settings'
  icon: string
  label: string
  description: string
  /** Further words that find the command, separated by blanks. */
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

/** A composable that the menu calls each time it opens. */
export type SlashCommandSource = () => { commands: Readonly<Ref<SlashCommand[]>> }

export type SlashCommandLoader = () => Promise<SlashCommandSource>
