import { computed } from 'vue'
import { isRouteChangePending } from '../navigation/pendingRouteChange'
import { usePlatform } from '../platform/usePlatform'
import { decodeSegment, useOverlayHash } from './overlayHash'

export const SETTINGS_TABS = [
  'profile',
  'usage',
  'preferences',
  'instructions',
  'attachments',
  'hotkeys',
  'applications',
  'releases',
  'knowledge',
  'about',
] as const

export type SettingsTab = (typeof SETTINGS_TABS)[number]

const SETTINGS_HASH = '#settings'

export const isSettingsTab = (value: unknown): value is SettingsTab =>
  SETTINGS_TABS.includes(value as SettingsTab)

export function settingsHash(tab?: SettingsTab | null, sub?: string | null) {
  if (!tab) return SETTINGS_HASH
  return sub ? `${SETTINGS_HASH}/${tab}/${encodeURIComponent(sub)}` : `${SETTINGS_HASH}/${tab}`
}

export function parseSettingsHash(hash: string): {
  isOpen: boolean
  tab: SettingsTab | null
  sub: string | null
} {
  const isOpen = hash === SETTINGS_HASH || hash.startsWith(`${SETTINGS_HASH}/`)
  const [tab, ...rest] = hash.slice(SETTINGS_HASH.length + 1).split('/')
  if (!isOpen || !isSettingsTab(tab)) return { isOpen, tab: null, sub: null }
  return { isOpen, tab, sub: decodeSegment(rest.join('/')) }
}

/** "Applications" shows in browsers, "About" in the apps. */
export function useVisibleSettingsTabs() {
  const hidden: SettingsTab = usePlatform().isNativeShell ? 'applications' : 'about'
  return SETTINGS_TABS.filter((tab) => tab !== hidden)
}

export function useSettingsOverlay() {
  const { route, pushHash, replaceHash } = useOverlayHash()
  const visibleTabs = useVisibleSettingsTabs()
  const shown = computed(() => parseSettingsHash(route.hash))
  const isOpen = computed(() => shown.value.isOpen)
  const activeTab = computed(() => visibleTabs.find((tab) => tab === shown.value.tab) ?? null)
  const activeSub = computed(() => (activeTab.value ? shown.value.sub : null))
  const cannotMove = (hash: string) => isRouteChangePending() || !isOpen.value || route.hash === hash

  async function setTab(tab?: SettingsTab | null) {
    const hash = settingsHash(tab)
    if (!cannotMove(hash)) await replaceHash(hash)
  }

  async function openSub(tab: SettingsTab, sub: string) {
    const hash = settingsHash(tab, sub)
    if (!cannotMove(hash)) await pushHash(hash)
  }

  return {
    isOpen,
    activeTab,
    activeSub,
    setTab,
    openSub,
    async openSettings(tab?: SettingsTab | null, sub?: string | null) {
      if (isRouteChangePending()) return
      if (!isOpen.value) await pushHash(settingsHash(tab, sub))
      else if (tab && sub) await openSub(tab, sub)
      else await setTab(tab)
    },
    async clearSub(tab: SettingsTab) {
      if (activeSub.value) await setTab(tab)
    },
    async closeSettings() {
      if (!isRouteChangePending() && isOpen.value) await replaceHash('')
    },
  }
}
