import type { SlashCommandLoader } from '@/composer/slash/SlashCommand'

/** Called by the composer at the first "/". */
export const loadSlashCommands: SlashCommandLoader = async () =>
  (await import('./useSlashCommands')).useSlashCommands
