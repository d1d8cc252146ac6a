import { computed } from 'vue'
import { SETTINGS_NAVIGATION } from '@/foundation/overlays/settingsNavigation'
import { useSettingsOverlay, useVisibleSettingsTabs } from '@/foundation/overlays/useSettingsOverlay'
import type { CommandEntry } from './CommandEntry'

export function useSettingsCommands() {
  const { openSettings } = useSettingsOverlay()
  const tabs = useVisibleSettingsTabs()

  return computed<CommandEntry[]>(() => [
    {
      id: 'settings',
      icon: 'icon-[solar--settings-bold]',
      labelKey: 'settings',
      keywords: 'options configure',
      shortcut: 'open-settings',
      run: () => openSettings(),
    },
    ...tabs.map((tab) => {
      const { label, selectedIcon, keywords } = SETTINGS_NAVIGATION[tab]
      return { id: tab, icon: selectedIcon, labelKey: label, keywords, run: () => openSettings(tab) }
    }),
  ])
}
