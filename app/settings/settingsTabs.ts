import type { Component } from 'vue'
import { lateComponent } from '@/foundation/loading/lateComponent'
import { SETTINGS_NAVIGATION } from '@/foundation/overlays/settingsNavigation'
import {
  SETTINGS_TABS,
  type SettingsTab,
  useVisibleSettingsTabs,
} from '@/foundation/overlays/useSettingsOverlay'

/** The frame adds title and padding. */
const CONTENT: Record<SettingsTab, Component> = {
  profile: lateComponent(() => import('./profile/SettingsProfile.vue')),
  usage: lateComponent(() => import('./usage/SettingsUsage.vue')),
  preferences: lateComponent(() => import('./preferences/SettingsPreferences.vue')),
  instructions: lateComponent(() => import('./instructions/SettingsInstructions.vue')),
  attachments: lateComponent(() => import('./attachments/SettingsAttachments.vue')),
  hotkeys: lateComponent(() => import('./shortcuts/SettingsShortcuts.vue')),
  applications: lateComponent(() => import('./site-tabs/SettingsApplications.vue')),
  releases: lateComponent(() => import('./site-tabs/SettingsReleaseNotes.vue')),
  knowledge: lateComponent(() => import('./site-tabs/SettingsKnowledge.vue')),
  about: lateComponent(() => import('./site-tabs/SettingsAbout.vue')),
}

const TABS = SETTINGS_TABS.map((id) => ({ id, content: CONTENT[id], ...SETTINGS_NAVIGATION[id] }))

export type SettingsTabEntry = (typeof TABS)[number]

export const DEFAULT_SETTINGS_TAB = TABS[0]!

export const findSettingsTab = (id: SettingsTab | null) => TABS.find((tab) => tab.id === id)

/** The groups that have tabs on this platform. */
export function useSettingsNavGroups() {
  const visible = useVisibleSettingsTabs()
  const tabs = TABS.filter(({ id }) => visible.includes(id))
  return [...new Set(tabs.map(({ group }) => group))].map((label) => ({
    label,
    tabs: tabs.filter(({ group }) => group === label),
  }))
}
