import { computed, shallowRef, watchEffect } from 'vue'
import { useSettingsOverlay } from '@/foundation/overlays/useSettingsOverlay'
import { DEFAULT_SETTINGS_TAB, findSettingsTab } from '../settingsTabs'

/** The shown tab, kept during the closing animation. */
export function useShownTab({ fallsBackToProfile }: { fallsBackToProfile: boolean }) {
  const { isOpen, activeTab } = useSettingsOverlay()
  const selected = computed(() => findSettingsTab(activeTab.value))
  const shown = shallowRef(DEFAULT_SETTINGS_TAB)

  watchEffect(() => {
    if (selected.value) shown.value = selected.value
    else if (isOpen.value && fallsBackToProfile) shown.value = DEFAULT_SETTINGS_TAB
  })

  return { shown, hasSelection: computed(() => selected.value !== undefined) }
}
