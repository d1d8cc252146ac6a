import { computed } from 'vue'
import {
  type SettingsTab,
  useSettingsOverlay,
  useVisibleSettingsTabs,
} from '@/foundation/overlays/useSettingsOverlay'
import type { CommandEntry } from './CommandEntry'

const SETTINGS_TAB_COMMANDS: Record<SettingsTab, Pick<CommandEntry, 'icon' | 'labelKey' | 'keywords'>> = {
  profile: { icon: 'icon-[solar--user-bold]', labelKey: 'profile', keywords: 'account name avatar' },
  usage: { icon: 'icon-[solar--chart-2-bold]', labelKey: 'usage', keywords: 'tokens cost statistics' },
  preferences: { icon: 'icon-[solar--pallete-2-bold]', labelKey: 'preferences', keywords: 'appearance font' },
  instructions: {
    icon: 'icon-[solar--chat-round-dots-bold]',
    labelKey: 'chat-instructions',
    keywords: 'custom prompt',
  },
  attachments: { icon: 'icon-[solar--paperclip-bold]', labelKey: 'attachments', keywords: 'files uploads' },
  hotkeys: {
    icon: 'icon-[solar--keyboard-bold]',
    labelKey: 'keyboard-shortcuts',
    keywords: 'keyboard shortcuts keys',
  },
  applications: {
    icon: 'icon-[solar--monitor-smartphone-bold]',
    labelKey: 'applications',
    keywords: 'install desktop phone',
  },
  releases: {
    icon: 'icon-[solar--document-text-bold]',
    labelKey: 'release-notes',
    keywords: 'changelog updates version',
  },
  knowledge: { icon: 'icon-[solar--book-2-bold]', labelKey: 'knowledge-base', keywords: 'help guide docs' },
  about: { icon: 'icon-[solar--info-circle-bold]', labelKey: 'about-app', keywords: 'version' },
}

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
    ...tabs.map((tab) => ({ id: tab, ...SETTINGS_TAB_COMMANDS[tab], run: () => openSettings(tab) })),
  ])
}
