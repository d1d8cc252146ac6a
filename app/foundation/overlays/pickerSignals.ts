import { computed, onMounted, onUnmounted, ref } from 'vue'
import { returnFocusTo } from './returnFocusTo'

/** Lets a command open a picker that another part of the page shows. */
export function createPickerSignals() {
  const openSignal = ref(0)
  const mountedCount = ref(0)
  let requester: Element | null = null
  return {
    /** A picker opens whenever this changes. */
    openSignal,
    isAvailable: computed(() => mountedCount.value > 0),
    requestOpen() {
      requester = document.activeElement
      openSignal.value++
    },
    /** For a picker's `close-auto-focus`: returns the focus to where the command was run. */
    returnFocus(event: Event) {
      returnFocusTo(requester, event)
      requester = null
    },
    /** Call in the picker's setup. */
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
