import { useMediaQuery } from '@vueuse/core'
import { computed } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'

/** Ticks at the transcript's edge, or a list on wide screens. */
export function useChatIndexRailStyle() {
  const chatIndexRailStyle = usePreference('chatIndexRail')
  const hasRoomForList = useMediaQuery('(min-width: 80rem)')
  const effectiveStyle = computed(() =>
    chatIndexRailStyle.value === 'list' && hasRoomForList.value ? 'list' : 'lines',
  )
  return { chatIndexRailStyle, effectiveStyle, hasRoomForList }
}
