import type { SlashCommandLoader } from '@/composer/slash/SlashCommand'

/** For the composer, which calls it at the first "/". */
export const loadSlashCommands: SlashCommandLoader = async () =>
  (await import('./useSlashCommands')).useSlashCommands
