import { shallowRef } from 'vue'

const center = shallowRef<{ title: string; subtitle?: string } | null>(null)

/** Content for the middle of a standalone page's header. The page clears it on unmount. */
export const useStandaloneHeaderCenter = () => center
