import type { Component } from 'vue'
import { lateComponent } from '@/foundation/loading/lateComponent'
import { type SettingsTab, useVisibleSettingsTabs } from '@/foundation/overlays/useSettingsOverlay'

const SETTINGS_NAV_GROUPS = ['account', 'personalization', 'general'] as const

export interface SettingsTabEntry {
  id: SettingsTab
  group: (typeof SETTINGS_NAV_GROUPS)[number]
  /** A text key: the tab's name in the navigation and its title. */
  label: string
  icon: string
  selectedIcon: string
  /** The frame adds title and padding. */
  content: Component
}

/** In the order of the navigation. */
const TABS: SettingsTabEntry[] = [
  {
    id: 'profile',
    group: 'account',
    label: 'profile',
    icon: 'icon-[solar--user-linear]',
    selectedIcon: 'icon-[solar--user-bold]',
    content: lateComponent(() => import('./profile/SettingsProfile.vue')),
  },
  {
    id: 'usage',
    group: 'account',
    label: 'usage',
    icon: 'icon-[solar--chart-2-linear]',
    selectedIcon: 'icon-[solar--chart-2-bold]',
    content: lateComponent(() => import('./usage/SettingsUsage.vue')),
  },
  {
    id: 'preferences',
    group: 'personalization',
    label: 'preferences',
    icon: 'icon-[solar--pallete-2-linear]',
    selectedIcon: 'icon-[solar--pallete-2-bold]',
    content: lateComponent(() => import('./preferences/SettingsPreferences.vue')),
  },
  {
    id: 'instructions',
    group: 'personalization',
    label: 'chat-instructions',
    icon: 'icon-[solar--chat-round-dots-linear]',
    selectedIcon: 'icon-[solar--chat-round-dots-bold]',
    content: lateComponent(() => import('./instructions/SettingsInstructions.vue')),
  },
  {
    id: 'attachments',
    group: 'personalization',
    label: 'attachments',
    icon: 'icon-[solar--paperclip-linear]',
    selectedIcon: 'icon-[solar--paperclip-bold]',
    content: lateComponent(() => import('./attachments/SettingsAttachments.vue')),
  },
  {
    id: 'hotkeys',
    group: 'general',
    label: 'keyboard-shortcuts',
    icon: 'icon-[solar--keyboard-linear]',
    selectedIcon: 'icon-[solar--keyboard-bold]',
    content: lateComponent(() => import('./shortcuts/SettingsShortcuts.vue')),
  },
  {
    id: 'applications',
    group: 'general',
    label: 'applications',
    icon: 'icon-[solar--monitor-smartphone-linear]',
    selectedIcon: 'icon-[solar--monitor-smartphone-bold]',
    content: lateComponent(() => import('./site-tabs/SettingsApplications.vue')),
  },
  {
    id: 'releases',
    group: 'general',
    label: 'release-notes',
    icon: 'icon-[solar--document-text-linear]',
    selectedIcon: 'icon-[solar--document-text-bold]',
    content: lateComponent(() => import('./site-tabs/SettingsReleaseNotes.vue')),
  },
  {
    id: 'knowledge',
    group: 'general',
    label: 'knowledge-base',
    icon: 'icon-[solar--book-2-linear]',
    selectedIcon: 'icon-[solar--book-2-bold]',
    content: lateComponent(() => import('./site-tabs/SettingsKnowledge.vue')),
  },
  {
    id: 'about',
    group: 'general',
    label: 'about-app',
    icon: 'icon-[solar--info-circle-linear]',
    selectedIcon: 'icon-[solar--info-circle-bold]',
    content: lateComponent(() => import('./site-tabs/SettingsAbout.vue')),
  },
]

export const DEFAULT_SETTINGS_TAB = TABS[0]!

export const findSettingsTab = (id: SettingsTab | null) => TABS.find((tab) => tab.id === id)

/** The groups that have tabs on this platform. */
export function useSettingsNavGroups() {
  const visible = useVisibleSettingsTabs()
  return SETTINGS_NAV_GROUPS.map((label) => ({
    label,
    tabs: TABS.filter(({ id, group }) => group === label && visible.includes(id)),
  })).filter(({ tabs }) => tabs.length > 0)
}
