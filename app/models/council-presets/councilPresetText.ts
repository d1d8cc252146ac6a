import type { CouncilPreset } from '@api/records'
import { hasText, translate } from '@/foundation/i18n/i18n'

/** The translated text for known presets, else the server's. */
export function councilPresetText<Field extends 'name' | 'description'>(
  preset: Pick<CouncilPreset, 'key' | Field>,
  field: Field,
): string {
  const key = `page.council.presets.${preset.key}.${field}`
  return hasText(key) ? translate(key) : preset[field]
}
