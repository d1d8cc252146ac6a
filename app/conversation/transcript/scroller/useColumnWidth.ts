import { useDebounceFn, useResizeObserver } from '@vueuse/core'
import { type Ref, ref, watch } from 'vue'

const SETTLE_MS = 150

/** The width of the text column, which decides how high every row is. */
export function useColumnWidth({
  maxWidth,
  rememberedWidth,
  remember,
}: {
  maxWidth: Ref<number>
  rememberedWidth: number
  remember: (width: number) => void
}) {
  // On a phone, the transcript is as wide as the window.
  let transcriptWidth = rememberedWidth || window.innerWidth
  const columnWidth = ref(Math.min(transcriptWidth, maxWidth.value))

  const applyWidth = useDebounceFn(() => {
    columnWidth.value = Math.min(transcriptWidth, maxWidth.value)
  }, SETTLE_MS)
  watch(maxWidth, applyWidth)

  function observeWidth(element: Ref<HTMLElement | null>) {
    useResizeObserver(element, ([entry]) => {
      const width = Math.round(entry!.contentRect.width)
      if (width <= 0 || width === transcriptWidth) return
      transcriptWidth = width
      remember(width)
      applyWidth()
    })
  }

  return { columnWidth, observeWidth }
}
