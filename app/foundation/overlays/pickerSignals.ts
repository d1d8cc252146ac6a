import { computed, onMounted, onUnmounted, ref } from 'vue'

/** Lets a command open a picker that another part of the page shows. */
export function createPickerSignals() {
  const openSignal = ref(0)
  const mountedCount = ref(0)
  return {
    /** A picker opens whenever this changes. */
    openSignal,
    isAvailable: computed(() => mountedCount.value > 0),
    requestOpen() {
      openSignal.value++
    },
    /** Called by each picker while it is set up. */
    register() {
      onMounted(() => mountedCount.value++)
      onUnmounted(() => mountedCount.value--)
    },
  }
}

const councilPresetPicker = createPickerSignals()
const researchSetupPicker = createPickerSignals()

export const useCouncilPresetPickerSignals = () => councilPresetPicker
export const useResearchSetupPickerSignals = () => researchSetupPicker
