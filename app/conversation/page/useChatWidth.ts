import { computed } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'

const WIDTHS = { compact: 768, expanded: 1000 } as const

/** How wide the column of messages and composer may get. */
export function useChatWidth() {
  const preference = usePreference('chatWidth')
  return {
    maxWidthPx: computed(() => WIDTHS[preference.value] ?? WIDTHS.compact),
    maxWidthClass: computed(() => (preference.value === 'expanded' ? 'max-w-[1000px]' : 'max-w-[768px]')),
  }
}
