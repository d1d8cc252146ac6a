import { ref } from 'vue'

/** Keeps toasts above the composer. */
export const toastClearance = ref('0')
