import { measureElement, observeElementOffset, type Range, useVirtualizer } from '@tanstack/vue-virtual'
import { useEventListener } from '@vueuse/core'
import { computed, getCurrentInstance, nextTick, type Ref, ref } from 'vue'
import type { RowSpan } from '../../message-index/readingBand'
import type { EndFollowing } from './useEndFollowing'
import type { RowHeights } from './useRowHeights'
import type { RowLookup } from './useRowLookup'
import { useRowsInUse } from './useRowsInUse'
import type { ScrollMemory } from './useScrollMemory'

interface TranscriptVirtualizerOptions {
  lookup: RowLookup
  heights: RowHeights
  memory: ScrollMemory
  following: EndFollowing
  viewportWidth: number
  /** Space above the first and below the last row. */
  padding: () => { start: number; end: number }
  isScrolling: Readonly<Ref<boolean>>
  /** True while a scroll target is being held, which then corrects the offset itself. */
  isHolding: () => boolean
}

export const SCROLLING_RESET_MS = 150
const OVERSCAN = 3

/** Renders the rows near the viewport, and keeps visible rows in place when heights above them change. */
export function useTranscriptVirtualizer(options: TranscriptVirtualizerOptions) {
  const { lookup, heights, memory, following, padding, isScrolling, isHolding } = options
  const { keys, indexOf, currentRows } = lookup
  const { scrollElement, contentElement } = following
  const { plan } = memory
  const { focused, selectedFrom, selectedTo, isAllSelected } = useRowsInUse(contentElement)
  const isPrinting = ref(false)
  const transcript = getCurrentInstance()
  useEventListener(window, ['beforeprint', 'afterprint'], ({ type }) => {
    isPrinting.value = type === 'beforeprint'
    // Firefox prints before Vue's next tick.
    transcript?.update()
  })

  /**
   * During scrolling, corrections shift the rows instead of the scroll offset, since writing that would
   * stop the browser's scroll animation. `catchUp` applies them to the offset afterwards.
   */
  const shift = ref(0)
  /** The offset last reported to the virtualiser. The element's own may be newer. */
  let reportedOffset = 0
  let correctedOffset: number | null = null

  const initialRect = { width: options.viewportWidth, height: plan.viewportHeight || window.innerHeight }
  const initialOffset = (instance: { getTotalSize: () => number }) =>
    plan.intent === 'land-at-end' ? Math.max(0, instance.getTotalSize() - initialRect.height) : plan.offset

  const virtualizer = useVirtualizer<HTMLElement, HTMLElement, string>(
    computed(() => {
      const currentKeys = keys.value
      const focusedIndex = indexOf(focused.value)
      const selected = isAllSelected.value
        ? [0, currentKeys.length - 1]
        : [indexOf(selectedFrom.value), indexOf(selectedTo.value)]
      const { start, end } = padding()
      return {
        count: currentKeys.length,
        getItemKey: (index: number) => currentKeys[index]!,
        estimateSize: (index: number) => heights.estimateOf(currentRows()[index]),
        getScrollElement: () => scrollElement.value,
        rangeExtractor: (range) => rowsInPage(range, focusedIndex, ...selected),
        paddingStart: start,
        paddingEnd: end,
        initialMeasurementsCache: plan.seed,
        initialOffset,
        initialRect,
        // Keeps the first visible row in place when rows are added above it. The threshold is never
        // reached, since `useEndFollowing` follows the end.
        anchorTo: 'end',
        scrollEndThreshold: -1,
        isScrollingResetDelay: SCROLLING_RESET_MS,
        scrollToFn(offset, { adjustments = 0 }) {
          const element = scrollElement.value
          if (!element) return
          const target = offset + adjustments
          if (isScrolling.value && !isHolding()) shift.value = target - reportedOffset
          else correctOffset(target)
        },
        observeElementOffset: (instance, report) =>
          observeElementOffset(instance, (offset, isMoving) => {
            reportedOffset = offset
            report(offset + shift.value, isMoving)
          }),
        measureElement(element, entry, instance) {
          if (entry) memory.mark(instance.options.getItemKey(instance.indexFromElement(element)))
          return measureElement(element, entry, instance)
        },
      }
    }),
  )
  virtualizer.value.shouldAdjustScrollPositionOnItemSizeChange = (
    item,
    _,
    { itemSizeCache, scrollOffset },
  ) => {
    if (isHolding()) return false
    return (itemSizeCache.has(item.key) ? item.end : item.start) <= (scrollOffset ?? 0)
  }

  const spanAt = (index: number): RowSpan | null => virtualizer.value.measurementsCache[index] ?? null

  function applyHeight() {
    const height = virtualizer.value.getTotalSize() - shift.value
    const style = contentElement.value?.style
    if (!style || style.height === `${height}px`) return
    style.height = `${height}px`
    following.observeNextFrame()
  }

  function correctOffset(offset: number) {
    const element = scrollElement.value
    if (!element) return
    // The new offset may lie beyond the old height.
    applyHeight()
    element.scrollTop = offset
    correctedOffset = element.scrollTop
    following.corrected()
  }

  return {
    virtualizer,
    shift,
    initialPosition: { offset: initialOffset(virtualizer.value), viewportHeight: initialRect.height },
    isPrinting,
    items: computed(() =>
      isPrinting.value ? virtualizer.value.measurementsCache : virtualizer.value.getVirtualItems(),
    ),
    totalSize: computed(() => virtualizer.value.getTotalSize()),
    spanAt,
    spanOf: (key: string) => spanAt(indexOf(key) ?? -1),
    rowAt: (offset: number): RowSpan | null => virtualizer.value.getVirtualItemForOffset(offset) ?? null,
    applyHeight,
    /** Whether a scroll event was caused by a correction. Each correction counts once. */
    takeCorrection(scrollTop: number) {
      const isCorrection = scrollTop === correctedOffset
      correctedOffset = null
      return isCorrection
    },
    /** Moves rows and offset back by the same distance in one paint. */
    async catchUp() {
      const by = shift.value
      if (by === 0) return
      shift.value = 0
      await nextTick()
      if (scrollElement.value) correctOffset(scrollElement.value.scrollTop + by)
    },
  }
}

/** The rows near the viewport, and wherever they are, the focused one and those with selected text. */
function rowsInPage(
  { startIndex, endIndex, count }: Range,
  focused = startIndex,
  // A selection may begin above the transcript or end below it. On that side, it reaches to the viewport.
  selectedFrom = startIndex,
  selectedTo = endIndex,
): number[] {
  const near = span(Math.max(0, startIndex - OVERSCAN), Math.min(count - 1, endIndex + OVERSCAN))
  const selected = [selectedFrom, ...span(selectedFrom, selectedTo), selectedTo]
  return [...new Set([...near, focused, ...selected])].sort((a, b) => a - b)
}

const span = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, i) => first + i)
