import { shallowRef } from 'vue'

const center = shallowRef<{ title: string; subtitle?: string } | null>(null)

/** What a standalone page shows in the middle of its header; the page clears it when it goes. */
export const useStandaloneHeaderCenter = () => center
