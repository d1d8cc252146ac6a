import { measureElement, useVirtualizer } from '@tanstack/vue-virtual'
import { useEventListener, useResizeObserver } from '@vueuse/core'
import {
  computed,
  nextTick,
  onBeforeUnmount,
  onMounted,
  onUnmounted,
  type Ref,
  ref,
  shallowRef,
  watch,
} from 'vue'
import {
  getTranscriptSnapshot,
  saveTranscriptSnapshot,
  transcriptSnapshotToken,
} from '../../../server-state/transcriptSnapshots'
import type { RowSpan } from '../../readingBand'
import { createScrollHolder } from '../../scrollHolder'
import { planScrollRestore, type ScrollTarget } from '../../scrollRestorePlan'
import { type TranscriptRow, turnStartIndex } from '../../transcriptRows'
import { useStickToBottom } from '../../useStickToBottom'
import type { FollowAnimation } from '../follow/followAnimation'
import { measurementRevision, type useRowHeights } from './useRowHeights'

export interface TranscriptScrollOptions {
  conversationId: string
  rows: Ref<TranscriptRow[]>
  heights: ReturnType<typeof useRowHeights>
  columnWidth: Ref<number>
  topInset: () => number
  bottomInset: () => number
  isPhone: Ref<boolean>
  pinnedMessageId: () => string | null
  smoothFollow: Ref<boolean>
}

/** Where the reader is. A new object after every scroll and layout pass. */
export interface ScrollPosition {
  offset: number
  viewportHeight: number
}

export type TranscriptScroll = ReturnType<typeof useTranscriptScroll>

const EDGE_PX = 8
const PINNED_LEAD_PX = 16
const END_THRESHOLD_PX = 120
const RELOCK_PX = 70
const ESCAPE_PX = 2
const SETTLE_MS = 350
const SCROLLING_RESET_MS = 150
const OVERSCAN = 3
const FOLLOW_SPRING = { damping: 0.7, stiffness: 0.1, mass: 1.25 }

export function useTranscriptScroll(options: TranscriptScrollOptions) {
  const { conversationId, rows, heights, isPhone } = options
  const paddingStart = () => EDGE_PX + options.topInset()
  const paddingEnd = () => EDGE_PX + options.bottomInset()

  // The same list while the keys are the same: a streamed chunk must not rebuild the layout.
  const keys = computed<string[]>((previous) => {
    const next = rows.value.map((row) => row.key)
    const isSame = previous?.length === next.length && next.every((key, index) => key === previous[index])
    return isSame ? previous : next
  })
  const indexOfKey = computed(() => new Map(keys.value.map((key, index) => [key, index])))
  // Read thousands of times in a layout pass, hence without the cost of a reactive read.
  let currentRows = rows.value
  watch(
    rows,
    (next) => {
      currentRows = next
    },
    { flush: 'sync' },
  )
  const rowByKey = (key: string) => rows.value[indexOfKey.value.get(key) ?? -1]

  // --- Opening

  const saved = getTranscriptSnapshot(conversationId)
  const snapshotToken = transcriptSnapshotToken(conversationId)
  const plan = planScrollRestore({
    threadState: saved && {
      ...saved.state,
      itemHeights: Object.fromEntries(
        Object.entries(saved.state.itemHeights).filter(([key]) => {
          const row = rowByKey(key)
          return row && measurementRevision(row) === saved.rowRevisions[key]
        }),
      ),
    },
    measurementKey: heights.measurementKey.value,
    keys: keys.value,
    estimateOf: (index) => heights.estimateOf(rows.value[index]),
    paddingStart: paddingStart(),
    paddingEnd: paddingEnd(),
    gap: 0,
    viewportHeight: saved?.viewportHeight ?? 0,
    endThresholdPx: END_THRESHOLD_PX,
  })

  /** Under which revision a row was measured; an estimate pushed in for the tail is not a measurement. */
  const measured = new Map<string, { revision: string; isReal: boolean }>()
  for (const { key } of plan.seed) markMeasured(key)

  function markMeasured(key: string, isReal = true) {
    const row = rowByKey(key)
    if (row) measured.set(key, { revision: measurementRevision(row), isReal })
  }

  // --- State

  let isFollowing = plan.target.kind === 'end'
  const isSettling = ref(true)
  const isScrolling = ref(false)
  const focusedKey = ref<string | null>(null)
  const pinnedMinimum = ref(0)
  const initialRect = { width: options.columnWidth.value, height: plan.viewportHeight || window.innerHeight }
  const initialOffset = (instance: { getTotalSize: () => number }) =>
    plan.intent === 'land-at-end' ? Math.max(0, instance.getTotalSize() - initialRect.height) : plan.offset
  const position = shallowRef<ScrollPosition>({ offset: 0, viewportHeight: initialRect.height })

  const follow = useStickToBottom({
    initial: isFollowing ? 'instant' : false,
    resize: followAnimation(),
    ...FOLLOW_SPRING,
  })
  watch(options.smoothFollow, () => follow.setOptions({ resize: followAnimation() }))
  const { scrollRef: scrollElement, contentRef: contentElement } = follow

  function followAnimation(): FollowAnimation {
    return options.smoothFollow.value ? FOLLOW_SPRING : 'instant'
  }

  // --- Rows in the page

  const virtualizer = useVirtualizer<HTMLElement, HTMLElement, string>(
    computed(() => {
      const currentKeys = keys.value
      const focused = focusedKey.value === null ? undefined : indexOfKey.value.get(focusedKey.value)
      return {
        count: currentKeys.length,
        getItemKey: (index: number) => currentKeys[index]!,
        estimateSize: (index: number) => heights.estimateOf(currentRows[index]),
        getScrollElement: () => scrollElement.value,
        overscan: OVERSCAN,
        // A row that holds the keyboard focus stays, wherever the reader scrolls.
        rangeExtractor: ({ startIndex, endIndex, count }) => {
          const first = Math.max(0, startIndex - OVERSCAN)
          const last = Math.min(count - 1, endIndex + OVERSCAN)
          const range = Array.from({ length: last - first + 1 }, (_, i) => first + i)
          if (focused === undefined || (focused >= first && focused <= last)) return range
          return focused < first ? [focused, ...range] : [...range, focused]
        },
        paddingStart: paddingStart(),
        paddingEnd: paddingEnd(),
        initialMeasurementsCache: plan.seed,
        initialOffset,
        initialRect,
        // Keeps the row at the top of the view in place when rows arrive above it. Staying at the end
        // is the follow engine's work, hence the threshold that is never reached.
        anchorTo: 'end',
        scrollEndThreshold: -1,
        isScrollingResetDelay: SCROLLING_RESET_MS,
        scrollToFn: (offset, { adjustments = 0, behavior }) => {
          const element = scrollElement.value
          if (!element) return
          applyContentHeight()
          const before = element.scrollTop
          element.scrollTo({ top: offset + adjustments, behavior })
          // A correction is no scrolling by the reader.
          baseline.offset += element.scrollTop - before
        },
        measureElement: (element, entry, instance) => {
          if (entry) markMeasured(instance.options.getItemKey(instance.indexFromElement(element)))
          return measureElement(element, entry, instance)
        },
      }
    }),
  )
  virtualizer.value.shouldAdjustScrollPositionOnItemSizeChange = (item, _, instance) => {
    if (holder.isHolding()) return false
    const wasMeasured = instance.itemSizeCache.has(item.key)
    return (wasMeasured ? item.end : item.start) <= (instance.scrollOffset ?? 0)
  }

  position.value = { ...position.value, offset: initialOffset(virtualizer.value) }

  const items = computed(() => virtualizer.value.getVirtualItems())
  const totalSize = computed(() => virtualizer.value.getTotalSize())

  function applyContentHeight() {
    if (contentElement.value) contentElement.value.style.height = `${virtualizer.value.getTotalSize()}px`
  }

  function spanOf(key: string): RowSpan | null {
    const index = indexOfKey.value.get(key)
    return index === undefined ? null : (virtualizer.value.measurementsCache[index] ?? null)
  }

  function rowAt(offset: number): RowSpan | null {
    return virtualizer.value.getVirtualItemForOffset(offset) ?? null
  }

  function visibleRange() {
    return virtualizer.value.range
  }

  // --- Holding a place while the layout settles

  const holder = createScrollHolder({
    host: {
      getScrollElement: () => scrollElement.value,
      getItemStart: (key) => spanOf(key)?.start ?? null,
      getItemSize: (key) => {
        const span = spanOf(key)
        return span && span.end - span.start
      },
      getInsets: () => ({ top: options.topInset(), bottom: options.bottomInset() }),
    },
    quietMs: 300,
    onRelease: settle,
  })

  function hold(target: ScrollTarget) {
    holder.arm(target)
    holder.assert()
  }

  watch(
    [virtualizer, totalSize],
    () => {
      applyContentHeight()
      if (!holder.assert() && isSettling.value && isFollowing) pinToEnd()
      layoutChanged()
    },
    { flush: 'post' },
  )

  function pinToEnd() {
    const element = scrollElement.value
    if (element) element.scrollTop = element.scrollHeight
  }

  /** Reads nothing from the page: that would make the browser lay it out once more. */
  function layoutChanged() {
    pinnedMinimum.value = pinnedTurnMinimum()
    position.value = { ...position.value, offset: virtualizer.value.scrollOffset ?? position.value.offset }
  }

  function readPosition() {
    const element = scrollElement.value
    if (element) position.value = { offset: element.scrollTop, viewportHeight: element.clientHeight }
  }

  // --- Settling

  const baseline = { offset: 0, height: 0 }
  let settleTimer: ReturnType<typeof setTimeout> | undefined

  function settle() {
    if (!isSettling.value) return
    isSettling.value = false
    clearTimeout(settleTimer)
    if (scrollElement.value) {
      baseline.offset = scrollElement.value.scrollTop
      baseline.height = scrollElement.value.scrollHeight
    }
    readPosition()
  }

  onMounted(() => {
    const element = scrollElement.value
    if (!element) return settle()
    applyContentHeight()
    if (isFollowing) pinToEnd()
    else {
      if (Math.abs(element.scrollTop - plan.offset) > 0.5) element.scrollTop = plan.offset
      hold(plan.target)
    }
    settleTimer = setTimeout(settle, SETTLE_MS)
    readPosition()
  })

  // --- Following the end, and letting go

  function stopFollowing() {
    isFollowing = false
    follow.stopScroll()
  }

  function startFollowing() {
    isFollowing = true
    follow.scrollToBottom()
  }

  let scrollingTimer: ReturnType<typeof setTimeout> | undefined

  function onScroll({ target }: Event) {
    const element = scrollElement.value
    if (!element || target !== element) return
    // The end that is followed scrolls by itself.
    isScrolling.value = !isSettling.value && !isFollowing
    clearTimeout(scrollingTimer)
    scrollingTimer = setTimeout(() => {
      isScrolling.value = false
    }, SCROLLING_RESET_MS)
    readPosition()

    const { scrollTop, scrollHeight, clientHeight } = element
    const movedUp = scrollTop < baseline.offset - ESCAPE_PX
    const movedDown = scrollTop > baseline.offset
    const shrank = scrollHeight < baseline.height
    baseline.offset = scrollTop
    baseline.height = scrollHeight
    if (isSettling.value) return
    if (movedUp && !shrank) stopFollowing()
    else if (movedDown && !isFollowing && scrollHeight - scrollTop - clientHeight <= RELOCK_PX)
      startFollowing()
  }

  function onInteraction() {
    if (holder.isHolding()) holder.interrupt()
    else settle()
  }

  let touchY = 0
  const passive = { passive: true }
  // Before the listeners that draw new rows: until then the browser knows the position without a layout.
  useEventListener(scrollElement, 'scroll', onScroll, { passive: true, capture: true })
  useEventListener(scrollElement, ['wheel', 'touchstart', 'pointerdown', 'keydown'], onInteraction, passive)
  useEventListener(scrollElement, 'wheel', ({ deltaY }) => deltaY < 0 && stopFollowing(), passive)
  useEventListener(
    scrollElement,
    'touchstart',
    ({ touches }) => {
      touchY = touches[0]?.clientY ?? 0
    },
    passive,
  )
  useEventListener(
    scrollElement,
    'touchmove',
    ({ touches }) => {
      const y = touches[0]?.clientY ?? touchY
      if (y - touchY > ESCAPE_PX) stopFollowing()
      touchY = y
    },
    passive,
  )

  let viewportHeight = 0
  useResizeObserver(scrollElement, () => {
    const element = scrollElement.value
    if (!element) return
    const shrunkBy = viewportHeight - element.clientHeight
    viewportHeight = element.clientHeight
    // The composer grows or a keyboard opens: the end stays in view.
    if (shrunkBy > 0 && isFollowing && !holder.isHolding()) element.scrollTop += shrunkBy
    readPosition()
    layoutChanged()
  })

  // --- Rows that come and go

  watch(keys, (current, previous) => {
    const remaining = new Set(current)
    for (const key of previous) {
      if (remaining.has(key)) continue
      measured.delete(key)
      heights.forget(key)
    }
    // The row at the top of the view is kept in place by the virtualiser, unless it is the one that went.
    const top = previous[rowAt(position.value.offset)?.index ?? -1]
    if (isFollowing || holder.isHolding() || !top || remaining.has(top)) return
    const anchor = readingAnchor(remaining)
    if (anchor) void nextTick().then(() => hold(anchor))
  })

  function readingAnchor(remaining: ReadonlySet<string>): ScrollTarget | null {
    const viewTop = scrollElement.value?.getBoundingClientRect().top ?? 0
    const mounted = [...virtualizer.value.elementsCache]
      .filter(([key, element]) => remaining.has(key) && element.isConnected)
      .map(([key, element]) => ({ key, ...element.getBoundingClientRect().toJSON() }))
      .sort((a, b) => a.top - b.top)
    const row = mounted.find(({ bottom }) => bottom > viewTop) ?? mounted.at(-1)
    return row ? { kind: 'anchor', key: row.key, delta: viewTop - row.top } : null
  }

  // An answer that streams below the view still makes the transcript longer.
  watch(rows, () => reestimateTail(), { flush: 'post' })

  function reestimateTail({ force = false } = {}) {
    const index = rows.value.findLastIndex((row) => row.kind === 'message')
    const row = rows.value[index]
    if (row?.kind !== 'message' || items.value.some((item) => item.index === index)) return
    const revision = measurementRevision(row)
    const known = measured.get(row.key)
    if (known?.isReal && known.revision === revision) return
    if (!force && (known?.revision === revision || (!known && row.message.isStreaming))) return
    virtualizer.value.resizeItem(index, heights.estimateOf(row))
    markMeasured(row.key, false)
  }

  watch(heights.measurementKey, remeasure)

  /** Drops every height after a change of width, fonts or theme, and keeps what is being read in place. */
  async function remeasure() {
    const top = rowAt(position.value.offset)
    heights.forgetAll()
    measured.clear()
    if (!isFollowing && top) {
      hold({ kind: 'anchor', key: keys.value[top.index]!, delta: position.value.offset - top.start })
    }
    virtualizer.value.measure()
    await nextTick()
    for (const [key, element] of virtualizer.value.elementsCache) {
      const index = indexOfKey.value.get(key)
      if (index === undefined || !element.isConnected) continue
      virtualizer.value.resizeItem(index, element.offsetHeight)
      markMeasured(key)
    }
  }

  // --- The turn that was just sent has room below it for its answer

  function pinnedTurnMinimum(): number {
    const id = options.pinnedMessageId()
    const height = position.value.viewportHeight
    const index = id === null ? undefined : indexOfKey.value.get(`message:${id}`)
    if (index === undefined || height <= 0) return 0
    const start = virtualizer.value.measurementsCache[turnStartIndex(rows.value, index)]?.start
    if (start === undefined) return 0
    return Math.max(0, Math.round(start + height - options.topInset() - EDGE_PX - PINNED_LEAD_PX))
  }
  watch(options.pinnedMessageId, layoutChanged, { flush: 'post' })

  // --- Keyboard focus

  function trackFocus() {
    const row = document.activeElement?.closest<HTMLElement>('[data-row-key]')
    focusedKey.value = row && contentElement.value?.contains(row) ? (row.dataset.rowKey ?? null) : null
  }
  useEventListener(contentElement, 'focusin', trackFocus)
  useEventListener(contentElement, 'focusout', () => nextTick(trackFocus))

  // --- Leaving

  onBeforeUnmount(() => {
    const element = scrollElement.value
    if (!element) return
    for (const [key, row] of virtualizer.value.elementsCache) if (row.isConnected) markMeasured(key)
    saveTranscriptSnapshot(conversationId, threadState(element), snapshotToken)
  })

  function threadState(element: HTMLElement) {
    const distance = Math.max(0, element.scrollHeight - element.scrollTop - element.clientHeight)
    const top = rowAt(element.scrollTop)
    const measurementKey = heights.measurementKey.value
    const rowRevisions: Record<string, string> = {}
    const itemHeights: Record<string, number> = {}
    for (const row of rows.value) {
      const revision = measurementRevision(row)
      rowRevisions[row.key] = revision
      const mark = measured.get(row.key)
      const height = virtualizer.value.itemSizeCache.get(row.key) ?? 0
      if (mark?.isReal && mark.revision === revision && height > 0) itemHeights[row.key] = height
    }
    return {
      conversationId,
      state: {
        threadKey: conversationId,
        measurementKey,
        outerAnchor:
          distance <= END_THRESHOLD_PX || !top
            ? ({ type: 'bottom', distanceFromBottomPx: distance } as const)
            : ({
                type: 'item',
                itemKey: keys.value[top.index]!,
                offsetWithinItemPx: element.scrollTop - top.start,
              } as const),
        itemHeights,
        markdownStates: {},
      },
      viewportHeight: element.clientHeight,
      measurementKey,
      rowRevisions,
      savedAt: Date.now(),
    }
  }

  onUnmounted(() => {
    holder.dispose()
    clearTimeout(settleTimer)
    clearTimeout(scrollingTimer)
  })

  return {
    scrollElement,
    contentElement,
    items,
    pinnedMinimum,
    measureRow: (element: unknown) => virtualizer.value.measureElement(element as HTMLElement | null),
    /** True while the newest message is in view or being followed. */
    isAtBottom: follow.isAtBottom,
    isSettling,
    isScrolling,
    position,
    rowAt,
    spanAt: (index: number): RowSpan | null => virtualizer.value.measurementsCache[index] ?? null,
    visibleRange,
    jumpTo(key: string, align: 'start' | 'center') {
      if (!indexOfKey.value.has(key)) return
      stopFollowing()
      const lead = options.topInset() + EDGE_PX + (isPhone.value ? 40 : 0)
      hold({
        kind: 'anchor',
        key,
        delta: align === 'start' ? -lead : 0,
        align: align === 'start' ? 'offset' : 'center',
      })
    },
    jumpToLatest() {
      if (holder.isHolding()) holder.interrupt()
      reestimateTail({ force: true })
      startFollowing()
    },
  }
}
