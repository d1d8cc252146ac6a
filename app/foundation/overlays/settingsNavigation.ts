import type { SettingsTab } from './useSettingsOverlay'

interface NavigationEntry {
  group: 'account' | 'personalization' | 'general'
  /** A text key: the tab's name in the navigation and the slash menu, and its title. */
  label: string
  icon: string
  selectedIcon: string
  /** What the slash menu also finds it by. */
  keywords: string
}

/** Apart from the overlay's state, which loads at start. */
export const SETTINGS_NAVIGATION: Record<SettingsTab, NavigationEntry> = {
  profile: {
    group: 'account',
    label: 'profile',
    icon: 'icon-[solar--user-linear]',
    selectedIcon: 'icon-[solar--user-bold]',
    keywords: 'account name avatar',
  },
  usage: {
    group: 'account',
    label: 'usage',
    icon: 'icon-[solar--chart-2-linear]',
    selectedIcon: 'icon-[solar--chart-2-bold]',
    keywords: 'tokens cost statistics',
  },
  preferences: {
    group: 'personalization',
    label: 'preferences',
    icon: 'icon-[solar--pallete-2-linear]',
    selectedIcon: 'icon-[solar--pallete-2-bold]',
    keywords: 'appearance font',
  },
  instructions: {
    group: 'personalization',
    label: 'chat-instructions',
    icon: 'icon-[solar--chat-round-dots-linear]',
    selectedIcon: 'icon-[solar--chat-round-dots-bold]',
    keywords: 'custom prompt',
  },
  attachments: {
    group: 'personalization',
    label: 'attachments',
    icon: 'icon-[solar--paperclip-linear]',
    selectedIcon: 'icon-[solar--paperclip-bold]',
    keywords: 'files uploads',
  },
  hotkeys: {
    group: 'general',
    label: 'keyboard-shortcuts',
    icon: 'icon-[solar--keyboard-linear]',
    selectedIcon: 'icon-[solar--keyboard-bold]',
    keywords: 'keyboard shortcuts keys',
  },
  applications: {
    group: 'general',
    label: 'applications',
    icon: 'icon-[solar--monitor-smartphone-linear]',
    selectedIcon: 'icon-[solar--monitor-smartphone-bold]',
    keywords: 'install desktop phone',
  },
  releases: {
    group: 'general',
    label: 'release-notes',
    icon: 'icon-[solar--document-text-linear]',
    selectedIcon: 'icon-[solar--document-text-bold]',
    keywords: 'changelog updates version',
  },
  knowledge: {
    group: 'general',
    label: 'knowledge-base',
    icon: 'icon-[solar--book-2-linear]',
    selectedIcon: 'icon-[solar--book-2-bold]',
    keywords: 'help guide docs',
  },
  about: {
    group: 'general',
    label: 'about-app',
    icon: 'icon-[solar--info-circle-linear]',
    selectedIcon: 'icon-[solar--info-circle-bold]',
    keywords: 'version',
  },
}
