import { useDebounceFn, useResizeObserver } from '@vueuse/core'
import { computed, type Ref, ref, watch } from 'vue'
import { usePreference } from '../../../shell/foundation/preferences'

export const CHAT_WIDTHS = { compact: 768, expanded: 1000 } as const

const SETTLE_MS = 150

/** The width of the text column, which decides how high every row is. */
export function useColumnWidth({
  scrollElement,
  rememberedWidth,
  remember,
}: {
  scrollElement: Ref<HTMLElement | null>
  rememberedWidth: number | null | undefined
  remember: (width: number) => void
}) {
  const preference = usePreference('chatWidth')
  const maxWidth = computed(() => CHAT_WIDTHS[preference.value] ?? CHAT_WIDTHS.compact)
  const transcriptWidth = ref(rememberedWidth || maxWidth.value)
  const columnWidth = ref(Math.min(transcriptWidth.value, maxWidth.value))

  function applyWidth() {
    columnWidth.value = Math.min(transcriptWidth.value, maxWidth.value)
  }
  const applySettledWidth = useDebounceFn(applyWidth, SETTLE_MS)
  watch(maxWidth, applySettledWidth)

  useResizeObserver(scrollElement, ([entry]) => {
    const width = Math.round(entry!.contentRect.width)
    if (width <= 0 || width === transcriptWidth.value) return
    transcriptWidth.value = width
    remember(width)
    applySettledWidth()
  })

  return { columnWidth, maxWidth }
}
