import { measureElement, observeElementOffset, type Range, useVirtualizer } from '@tanstack/vue-virtual'
import { useEventListener, useResizeObserver } from '@vueuse/core'
import { computed, nextTick, onBeforeUnmount, onMounted, type Ref, ref, shallowRef, watch } from 'vue'
import type { RowSpan } from '../../message-index/readingBand'
import { type TranscriptRow, turnStartIndex } from '../transcriptRows'
import { createScrollHolder } from './scrollHolder'
import type { ScrollTarget } from './scrollRestorePlan'
import { useChangingRows } from './useChangingRows'
import { useEndFollowing } from './useEndFollowing'
import { useFocusedRow } from './useFocusedRow'
import type { RowHeights } from './useRowHeights'
import { useRowLookup } from './useRowLookup'
import { useScrollMemory } from './useScrollMemory'

export interface TranscriptScrollOptions {
  conversationId: string
  rows: Ref<TranscriptRow[]>
  heights: RowHeights
  columnWidth: Ref<number>
  topInset: () => number
  bottomInset: () => number
  isPhone: Ref<boolean>
  startsAtFirst: boolean
  pinnedMessageId: () => string | null
  smoothFollow: Ref<boolean>
}

/** The part of the scroller used by overlays and message index. */
export type TranscriptScroll = Pick<
  ReturnType<typeof useTranscriptScroll>,
  | 'position'
  | 'isAtBottom'
  | 'isSettling'
  | 'isScrolling'
  | 'rowAt'
  | 'spanAt'
  | 'visibleRange'
  | 'jumpToLatest'
>

const EDGE_PX = 8
const PHONE_LEAD_PX = 40
const PINNED_LEAD_PX = 16
const SETTLE_MS = 350
const SCROLLING_RESET_MS = 150
const OVERSCAN = 3

/**
 * Draws the rows near the view and decides where the view stands. Three states take turns:
 * settling after opening, holding a place while rows get their height, following the end.
 */
export function useTranscriptScroll(options: TranscriptScrollOptions) {
  const { rows, heights, topInset, bottomInset } = options

  const lookup = useRowLookup(rows)
  const { keys, indexOf, currentRows } = lookup
  const memory = useScrollMemory({
    conversationId: options.conversationId,
    rows: currentRows,
    rowOf: lookup.rowOf,
    heights,
    startsAtFirst: options.startsAtFirst,
    paddingStart: EDGE_PX + topInset(),
    paddingEnd: EDGE_PX + bottomInset(),
  })
  const { plan } = memory

  const isSettling = ref(true)
  const following = useEndFollowing({
    startsAtEnd: plan.target.kind === 'end',
    smoothFollow: options.smoothFollow,
    isSettling,
  })
  const { scrollElement, contentElement } = following
  const focusedKey = useFocusedRow(contentElement)

  /**
   * While the reader scrolls, corrections shift the rows instead of the scroll offset: writing that would
   * end the browser's scroll animation half way. The offset catches up once the scrolling rests.
   */
  const shift = ref(0)
  /** The offset that the virtualiser reckons with; the element's own may have moved on since. */
  let reportedOffset = 0
  const isScrolling = ref(false)

  // --- Rows

  const initialRect = { width: options.columnWidth.value, height: plan.viewportHeight || window.innerHeight }
  const initialOffset = (instance: { getTotalSize: () => number }) =>
    plan.intent === 'land-at-end' ? Math.max(0, instance.getTotalSize() - initialRect.height) : plan.offset

  const virtualizer = useVirtualizer<HTMLElement, HTMLElement, string>(
    computed(() => {
      const currentKeys = keys.value
      const focusedIndex = indexOf(focusedKey.value)
      return {
        count: currentKeys.length,
        getItemKey: (index: number) => currentKeys[index]!,
        estimateSize: (index: number) => heights.estimateOf(currentRows()[index]),
        getScrollElement: () => scrollElement.value,
        rangeExtractor: (range) => withFocused(range, focusedIndex),
        paddingStart: EDGE_PX + topInset(),
        paddingEnd: EDGE_PX + bottomInset(),
        initialMeasurementsCache: plan.seed,
        initialOffset,
        initialRect,
        // Keeps the row at the top of the view in place when rows arrive above it. Staying at the end
        // is the follow engine's work, hence the threshold that is never reached.
        anchorTo: 'end',
        scrollEndThreshold: -1,
        isScrollingResetDelay: SCROLLING_RESET_MS,
        scrollToFn(offset, { adjustments = 0 }) {
          const element = scrollElement.value
          if (!element) return
          const target = offset + adjustments
          if (isScrolling.value && !holder.isHolding()) shift.value = target - reportedOffset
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
    if (holder.isHolding()) return false
    return (itemSizeCache.has(item.key) ? item.end : item.start) <= (scrollOffset ?? 0)
  }

  const items = computed(() => virtualizer.value.getVirtualItems())
  const totalSize = computed(() => virtualizer.value.getTotalSize())
  const spanAt = (index: number): RowSpan | null => virtualizer.value.measurementsCache[index] ?? null
  const spanOf = (key: string) => spanAt(indexOf(key) ?? -1)
  const rowAt = (offset: number): RowSpan | null => virtualizer.value.getVirtualItemForOffset(offset) ?? null

  function applyHeight() {
    const height = virtualizer.value.getTotalSize() - shift.value
    const style = contentElement.value?.style
    if (!style || style.height === `${height}px`) return
    style.height = `${height}px`
    following.observeNextFrame()
  }

  let correctedOffset: number | null = null

  function correctOffset(offset: number) {
    const element = scrollElement.value
    if (!element) return
    // The new offset may lie beyond the old height.
    applyHeight()
    element.scrollTop = offset
    correctedOffset = element.scrollTop
    following.corrected()
  }

  /** Rows and offset move back by the same distance in one paint. */
  async function catchUp() {
    const by = shift.value
    if (by === 0) return
    shift.value = 0
    await nextTick()
    if (scrollElement.value) correctOffset(scrollElement.value.scrollTop + by)
  }

  // --- Where the reader is: a new object after every scroll and every layout pass

  const position = shallowRef({
    offset: initialOffset(virtualizer.value),
    viewportHeight: initialRect.height,
  })
  const pinnedMinimum = ref(0)

  function readPosition() {
    const element = scrollElement.value
    if (!element) return
    position.value = { offset: element.scrollTop + shift.value, viewportHeight: element.clientHeight }
  }

  /** Reads nothing from the page: that would make the browser lay it out once more. */
  function layoutChanged() {
    pinnedMinimum.value = pinnedTurnMinimum()
    position.value = { ...position.value, offset: virtualizer.value.scrollOffset ?? position.value.offset }
  }

  /** Reserves space below a question that was just sent, so that its answer grows without scrolling. */
  function pinnedTurnMinimum(): number {
    const index = indexOf(`message:${options.pinnedMessageId()}`)
    const { viewportHeight } = position.value
    const turn = index === undefined ? null : spanAt(turnStartIndex(currentRows(), index))
    if (!turn || viewportHeight <= 0) return 0
    return Math.max(0, Math.round(turn.start + viewportHeight - topInset() - EDGE_PX - PINNED_LEAD_PX))
  }
  watch(options.pinnedMessageId, layoutChanged, { flush: 'post' })

  // --- Holding a place

  const holder = createScrollHolder({
    host: {
      getScrollElement: () => scrollElement.value,
      getItemStart: (key) => spanOf(key)?.start ?? null,
      getItemSize(key) {
        const span = spanOf(key)
        return span && span.end - span.start
      },
      getInsets: () => ({ top: topInset(), bottom: bottomInset() }),
    },
    quietMs: 300,
    onRelease: settle,
  })

  function hold(target: ScrollTarget) {
    shift.value = 0
    holder.arm(target)
    holder.assert()
  }

  watch(
    [virtualizer, totalSize],
    () => {
      applyHeight()
      if (!holder.assert() && isSettling.value && following.isFollowing()) pinToEnd()
      layoutChanged()
    },
    { flush: 'post' },
  )

  function pinToEnd() {
    if (scrollElement.value) scrollElement.value.scrollTop = scrollElement.value.scrollHeight
  }

  // --- Settling

  let settleTimer: ReturnType<typeof setTimeout> | undefined

  onMounted(() => {
    const element = scrollElement.value
    if (!element) return settle()
    applyHeight()
    if (following.isFollowing()) pinToEnd()
    else {
      element.scrollTop = plan.offset
      hold(plan.target)
    }
    settleTimer = setTimeout(settle, SETTLE_MS)
    readPosition()
  })

  function settle() {
    if (!isSettling.value) return
    isSettling.value = false
    clearTimeout(settleTimer)
    following.takeBaseline()
    readPosition()
  }

  useEventListener(
    scrollElement,
    ['wheel', 'touchstart', 'pointerdown', 'keydown'],
    () => (holder.isHolding() ? holder.interrupt() : settle()),
    { passive: true },
  )

  // --- Scrolling

  let scrollingTimer: ReturnType<typeof setTimeout> | undefined

  useEventListener(
    scrollElement,
    'scroll',
    ({ target }) => {
      const element = scrollElement.value
      if (!element || target !== element) return
      const isCorrection = element.scrollTop === correctedOffset
      correctedOffset = null
      if (!isCorrection) {
        // Not while following the end, which scrolls by itself.
        isScrolling.value = !isSettling.value && !following.isFollowing()
        clearTimeout(scrollingTimer)
        scrollingTimer = setTimeout(rest, SCROLLING_RESET_MS)
      }
      readPosition()
      following.onScroll(element)
      // Beyond the top there are rows that the offset can't reach, or none where it still could go.
      if (shift.value !== 0 && Math.min(element.scrollTop, position.value.offset) <= 0) void catchUp()
    },
    // Before the listeners that draw new rows: until then the browser knows the position without a layout.
    { passive: true, capture: true },
  )

  function rest() {
    isScrolling.value = false
    void catchUp()
  }

  let viewportHeight = 0
  useResizeObserver(scrollElement, () => {
    const element = scrollElement.value
    if (!element) return
    const shrunkBy = viewportHeight - element.clientHeight
    viewportHeight = element.clientHeight
    // The composer grows or a keyboard opens: the end stays in view.
    if (shrunkBy > 0 && following.isFollowing() && !holder.isHolding()) element.scrollTop += shrunkBy
    if (shrunkBy !== 0 && !isSettling.value) following.resized()
    readPosition()
    layoutChanged()
  })

  const { reestimateTail } = useChangingRows({
    rows,
    lookup,
    heights,
    memory,
    virtualizer,
    following,
    offset: () => position.value.offset,
    isHolding: holder.isHolding,
    hold,
  })

  // --- Leaving

  onBeforeUnmount(() => {
    if (scrollElement.value) memory.save(scrollElement.value, virtualizer.value, shift.value)
    holder.dispose()
    clearTimeout(settleTimer)
    clearTimeout(scrollingTimer)
  })

  // --- Jumping

  function jumpTo(key: string, align: 'start' | 'center') {
    if (indexOf(key) === undefined) return
    following.stop()
    const lead = topInset() + EDGE_PX + (options.isPhone.value ? PHONE_LEAD_PX : 0)
    if (align === 'center') hold({ kind: 'anchor', key, delta: 0, align })
    else hold({ kind: 'anchor', key, delta: -lead })
  }

  function jumpToLatest() {
    if (holder.isHolding()) holder.interrupt()
    shift.value = 0
    reestimateTail({ force: true })
    const element = scrollElement.value
    if (element) {
      // Jumps close to the target first and animates only the last part, to avoid rendering
      // thousands of rows.
      const { scrollHeight, clientHeight } = element
      element.scrollTop = Math.max(element.scrollTop, scrollHeight - 3 * clientHeight)
    }
    following.start()
  }

  // Handled here, since the browser's smooth scrolling stops when a row's height changes.
  useEventListener(scrollElement, 'keydown', (event) => {
    const isPlain = !event.ctrlKey && !event.altKey && !event.metaKey && !event.shiftKey
    if (event.target !== scrollElement.value || !isPlain || !['Home', 'End'].includes(event.key)) return
    event.preventDefault()
    if (event.key === 'End') jumpToLatest()
    else if (keys.value[0]) jumpTo(keys.value[0], 'start')
  })

  return {
    scrollElement,
    contentElement,
    items,
    shift,
    pinnedMinimum,
    position,
    isAtBottom: following.isAtBottom,
    isSettling,
    isScrolling,
    rowAt,
    spanAt,
    visibleRange: () => virtualizer.value.range,
    measureRow: (element: unknown) => virtualizer.value.measureElement(element as HTMLElement | null),
    jumpTo,
    jumpToLatest,
  }
}

/** The rows near the view, and the one that holds the keyboard focus wherever it is. */
function withFocused({ startIndex, endIndex, count }: Range, focusedIndex: number | undefined): number[] {
  const first = Math.max(0, startIndex - OVERSCAN)
  const last = Math.min(count - 1, endIndex + OVERSCAN)
  const indexes = Array.from({ length: last - first + 1 }, (_, i) => first + i)
  if (focusedIndex === undefined || (focusedIndex >= first && focusedIndex <= last)) return indexes
  return focusedIndex < first ? [focusedIndex, ...indexes] : [...indexes, focusedIndex]
}
