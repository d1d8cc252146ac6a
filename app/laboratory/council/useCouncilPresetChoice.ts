import { computed, watch } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'
import { council } from '@/server-state/laboratory/council'
import { availableFirst, resolvePresetKey } from './councilPresets'

/** The presets, and the one that this device remembers. */
export function useCouncilPresetChoice() {
  const presetsQuery = council.useSettingsQuery()
  const remembered = usePreference('councilPreset')
  const presets = computed(() => availableFirst(presetsQuery.data.value ?? []))
  const selectedKey = computed(() => resolvePresetKey(presets.value, remembered.value))

  function selectPreset(key: string) {
    remembered.value = key
  }
  // Not on changes of the stored key: two tabs with different lists would overwrite each other for ever.
  watch(presets, () => selectPreset(selectedKey.value), { immediate: true })

  return {
    presetsQuery,
    presets,
    selectedPreset: computed(() => presets.value.find(({ key }) => key === selectedKey.value) ?? null),
    selectPreset,
  }
}
