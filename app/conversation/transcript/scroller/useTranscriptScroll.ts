import { useEventListener, useResizeObserver } from '@vueuse/core'
import { onBeforeUnmount, onMounted, type Ref, ref, shallowRef, watch } from 'vue'
import { type TranscriptRow, turnStartIndex } from '../../transcript-rows/transcriptRows'
import { createScrollHolder } from './scrollHolder'
import type { ScrollTarget } from './scrollRestorePlan'
import { useChangingRows } from './useChangingRows'
import { useEndFollowing } from './useEndFollowing'
import type { RowHeights } from './useRowHeights'
import { useRowLookup } from './useRowLookup'
import { useScrollMemory } from './useScrollMemory'
import { SCROLLING_RESET_MS, useTranscriptVirtualizer } from './useTranscriptVirtualizer'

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

/**
 * Controls the transcript's scroll position, which is in one of three states: settling after opening, holding
 * a target while rows are measured, or following the end.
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
  const isScrolling = ref(false)

  const rowLayout = useTranscriptVirtualizer({
    lookup,
    heights,
    memory,
    following,
    viewportWidth: options.columnWidth.value,
    padding: () => ({ start: EDGE_PX + topInset(), end: EDGE_PX + bottomInset() }),
    isScrolling,
    isHolding: () => holder.isHolding(),
  })
  const { virtualizer, shift, totalSize, spanAt, spanOf, applyHeight, catchUp } = rowLayout

  // --- Position: a new object after every scroll and every layout pass

  const position = shallowRef(rowLayout.initialPosition)
  const pinnedMinimum = ref(0)

  function readPosition() {
    const element = scrollElement.value
    if (!element) return
    position.value = { offset: element.scrollTop + shift.value, viewportHeight: element.clientHeight }
  }

  /** Reads nothing from the DOM, which would force a layout. */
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
  watch(options.pinnedMessageId, layoutChanged)

  // --- Holding a target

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

  const openedAt = rows.value.at(-1)?.revision
  /** Then only late pictures and diagrams change the height. */
  const isAsOpened = () => rows.value.at(-1)?.revision === openedAt

  watch(
    [virtualizer, totalSize],
    () => {
      applyHeight()
      if (!holder.assert() && (isSettling.value || isAsOpened()) && following.isFollowing()) pinToEnd()
      layoutChanged()
    },
    { flush: 'post' },
  )

  /** One pixel above the end, like the follow engine. Who scrolls further stays there, or the text would tremble. */
  function pinToEnd() {
    const element = scrollElement.value
    if (!element) return
    const end = element.scrollHeight - element.clientHeight - 1
    if (element.scrollTop < end) element.scrollTop = end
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
      if (!rowLayout.takeCorrection(element.scrollTop)) {
        // Not while following the end, which scrolls by itself.
        isScrolling.value = !isSettling.value && !following.isFollowing()
        clearTimeout(scrollingTimer)
        scrollingTimer = setTimeout(rest, SCROLLING_RESET_MS)
      }
      readPosition()
      following.onScroll(element)
      // At the top, shifted rows would be out of reach or leave a gap.
      if (shift.value !== 0 && Math.min(element.scrollTop, position.value.offset) <= 0) void catchUp()
    },
    // Before listeners that render rows, since reading the position afterwards would force a layout.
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
    // Keeps the end in view when the composer grows or a keyboard opens.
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
    release: holder.interrupt,
  })

  // --- Leaving

  onBeforeUnmount(() => {
    const { offset, viewportHeight } = position.value
    const end = Math.max(totalSize.value, pinnedMinimum.value + shift.value)
    const distance = following.isFollowing() ? 0 : Math.max(0, end - offset - viewportHeight)
    memory.save(virtualizer.value, { offset, viewportHeight, distance })
    holder.dispose()
    clearTimeout(settleTimer)
    clearTimeout(scrollingTimer)
  })

  // --- Jumping

  function jumpTo(key: string, align: 'start' | 'center') {
    if (indexOf(key) === undefined) return
    following.stop()
    const lead = topInset() + EDGE_PX + (options.isPhone.value ? PHONE_LEAD_PX : 0)
    hold({ kind: 'anchor', key, delta: -Math.min(lead, position.value.viewportHeight / 3), align })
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
    items: rowLayout.items,
    isPrinting: rowLayout.isPrinting,
    shift,
    pinnedMinimum,
    position,
    isAtBottom: following.isAtBottom,
    isSettling,
    isScrolling,
    isMovingDown: following.isMovingDown,
    rowAt: rowLayout.rowAt,
    spanAt,
    visibleRange: () => virtualizer.value.range,
    measureRow: (element: unknown) => virtualizer.value.measureElement(element as HTMLElement | null),
    jumpTo,
    jumpToLatest,
  }
}
