import { computed, onMounted, onUnmounted, ref } from 'vue'

const openSignal = ref(0)
const closeSignal = ref(0)
const mountedCount = ref(0)

/** Lets others open the model selector that is on screen. */
export const useModelSelectorSignals = () => ({
  openSignal,
  closeSignal,
  isAvailable: computed(() => mountedCount.value > 0),
  requestOpen() {
    openSignal.value++
  },
  requestClose() {
    closeSignal.value++
  },
  /** Called by each selector while it is set up. */
  register() {
    onMounted(() => mountedCount.value++)
    onUnmounted(() => mountedCount.value--)
  },
})
