import { computed } from 'vue'
import { remPx } from '@/foundation/platform/remPx'
import { usePreference } from '@/foundation/preferences/preferences'

const WIDTHS = { compact: 768, expanded: 1000 } as const

/** How wide the column of messages and composer may get. */
export function useChatWidth() {
  const preference = usePreference('chatWidth')
  return {
    maxWidthPx: computed(() => remPx(WIDTHS[preference.value] ?? WIDTHS.compact)),
    maxWidthClass: computed(() => (preference.value === 'expanded' ? 'max-w-[62.5rem]' : 'max-w-[48rem]')),
  }
}
