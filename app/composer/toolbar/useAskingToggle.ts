import { ref } from 'vue'

const value = ref(true)

/** Whether messages ask a model, or go to the other members only. Every start begins with asking. */
export const useAskingToggle = () => ({
  value,
  block: null,
  toggle() {
    value.value = !value.value
  },
})
