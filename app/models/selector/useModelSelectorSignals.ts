import { ref } from 'vue'
import { createPickerSignals } from '@/foundation/overlays/pickerSignals'

const signals = createPickerSignals()
const closeSignal = ref(0)

/** Lets others open and close the model selector that is on screen. */
export const useModelSelectorSignals = () => ({
  ...signals,
  closeSignal,
  requestClose() {
    closeSignal.value++
  },
})
