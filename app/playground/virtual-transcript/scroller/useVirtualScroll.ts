/*
 * Runs the scroll position of a virtualised transcript from restore to capture. A plan made from
 * the saved state seeds the virtualiser and gives the holder its target; on mount the remembered
 * heights go in and the hold is asserted. From then on measured rows pass through the adapter and
 * the bridge to the virtualiser, and a changed total size makes the watcher assert the hold again
 * and, for a pinned reader, follow the end. Jumps, restores and follows are announced to the
 * recorder before they move anything.
 */
import { observeElementOffset, useVirtualizer } from '@tanstack/vue-virtual'
import { useEventListener } from '@vueuse/core'
import { computed, onMounted, onScopeDispose, type Ref, ref, shallowRef, watch, watchEffect } from 'vue'
import { createScrollHolder } from '@/conversation/transcript/scroller/scrollHolder'
import { planScrollRestore, type ScrollTarget } from '@/conversation/transcript/scroller/scrollRestorePlan'
import type { RowHeights } from '@/conversation/transcript/scroller/useRowHeights'
import { useRowLookup } from '@/conversation/transcript/scroller/useRowLookup'
import type { TranscriptRow } from '@/conversation/transcript-rows/transcriptRows'
import type { TranscriptThreadState } from '@/server-state/messages/transcriptSnapshots'
import type { DriftRecorder } from '../recorder/driftRecorder'
import type { DriftCause } from '../recorder/driftStats'
import {
  applyVirtualizerAdjustment,
  type CompensationMode,
  distanceFromEnd,
  END_THRESHOLD_PX,
} from './compensation'
import { useListAdapter } from './useListAdapter'
import { createVirtualizerBridge } from './virtualizerBridge'

/** The scroller's props; the id, the saved state and the quiet time are read once. */
interface ScrollSettings {
  conversationId: string
  saved: TranscriptThreadState | null
  compensation: CompensationMode
  quietMs: number
  overscan: number
  recorder: DriftRecorder
}

interface VirtualScrollOptions {
  rows: Ref<TranscriptRow[]>
  heights: RowHeights
  settings: ScrollSettings
}

export const EDGE_PX = 8
const PADDING = { paddingStart: EDGE_PX, paddingEnd: EDGE_PX }
const AWAY_PX = 48

/** Joins three owners: the virtualiser (offsets), the list adapter (heights), the hold loop (requested movement). */
export function useVirtualScroll({ rows, heights, settings }: VirtualScrollOptions) {
  const { conversationId, saved, recorder } = settings
  const scrollElement = shallowRef<HTMLElement | null>(null)
  const sizerElement = shallowRef<HTMLElement | null>(null)
  const { keys, indexOf, currentRows } = useRowLookup(rows)
  const estimateOf = (index: number) => heights.estimateOf(currentRows()[index])

  const plan = planScrollRestore({
    threadState: saved?.state ?? null,
    measurementKey: heights.measurementKey.value,
    keys: keys.value,
    estimateOf,
    ...PADDING,
    gap: 0,
    viewportHeight: saved?.viewportHeight ?? 0,
    endThresholdPx: END_THRESHOLD_PX,
  })

  // --- Offsets

  let reportOffset: ((offset: number, isScrolling: boolean) => void) | undefined
  const getScrollElement = () => scrollElement.value
  // A new function makes the virtualiser lay out every row again, so only new keys give one.
  const getItemKey = computed(() => {
    const current = keys.value
    return (index: number) => current[index]!
  })

  const virtualizer = useVirtualizer<HTMLElement, HTMLElement, string>(
    computed(() => ({
      count: keys.value.length,
      getItemKey: getItemKey.value,
      getScrollElement,
      estimateSize: estimateOf,
      overscan: settings.overscan,
      ...PADDING,
      initialMeasurementsCache: plan.seed,
      // The first range of rows is computed before the element exists, from this offset and the
      // height below. Landing at the end takes the virtualiser's own total in place of the planned
      // offset.
      initialOffset: (instance) => (plan.intent === 'land-at-end' ? instance.getTotalSize() : plan.offset),
      initialRect: { width: 0, height: plan.viewportHeight },
      anchorTo: 'end',
      // Within this threshold the virtualiser would correct size changes in every mode, whatever its policy.
      scrollEndThreshold: -1,
      // The virtualiser passes its correction apart from the offset; without the sum it would be
      // lost.
      scrollToFn: (offset, { adjustments = 0 }) => setScrollTop(offset + adjustments),
      observeElementOffset(instance, report) {
        // Kept so that `syncOffset` can report a new scroll top without waiting for the event.
        reportOffset = report
        return observeElementOffset(instance, report)
      },
    })),
  )
  watchEffect(() => applyVirtualizerAdjustment(virtualizer.value, settings.compensation))
  const totalSize = computed(() => virtualizer.value.getTotalSize())

  function syncSizer() {
    if (sizerElement.value) sizerElement.value.style.height = `${virtualizer.value.getTotalSize()}px`
  }

  function setScrollTop(offset: number) {
    // The browser clamps the scroll top to the content's height. With content still 1000 high in a
    // viewport of 600, a write of 450 would end at 400.
    syncSizer()
    if (scrollElement.value) scrollElement.value.scrollTop = offset
  }

  /** The scroll event comes a frame later; until then the virtualiser would pick rows for the old offset. */
  function syncOffset() {
    if (scrollElement.value) reportOffset?.(scrollElement.value.scrollTop, virtualizer.value.isScrolling)
  }

  function scrollTo(offset: number) {
    setScrollTop(offset)
    syncOffset()
  }

  // --- Heights

  const bridge = createVirtualizerBridge({
    virtualizer: virtualizer.value,
    getScrollElement,
    indexOf,
    getMode: () => settings.compensation,
    // Wrapped in a function because `holder` is declared further down; reading it at once would
    // throw.
    isHolding: (): boolean => holder.isHolding(),
    scrollTo,
    onItemSize: () => recorder.note('renderer-growth'),
    onScrollWrite: () => recorder.noteWrite(),
  })

  const adapter = useListAdapter({
    threadKey: conversationId,
    measurementKey: heights.measurementKey,
    saved: saved?.state ?? null,
    bridge,
    preservesAnchor: () => ['renderer', 'both'].includes(settings.compensation) && !holder.isHolding(),
    // Not announced to the recorder: a correction that comes a frame late is movement that the reader sees.
    scrollTo,
  })

  // --- Requested movement

  const isSettling = ref(true)
  const holder = createScrollHolder({
    host: {
      getScrollElement,
      getItemStart: bridge.startOf,
      getItemSize: bridge.sizeOf,
    },
    quietMs: settings.quietMs,
    // The first release ends the settling for good: a later jump arms the holder again, but
    // nothing here sets `isSettling` back to true.
    onRelease() {
      isSettling.value = false
    },
  })
  // Armed before the first row is measured, so that only its release settles the scroller.
  holder.arm(plan.target)
  onScopeDispose(holder.dispose)
  useEventListener(scrollElement, ['wheel', 'touchstart', 'pointerdown', 'keydown'], holder.interrupt, {
    passive: true,
  })

  function announceWrite(cause: DriftCause) {
    recorder.note(cause)
    recorder.noteWrite()
  }

  function assertHold() {
    // The sizer comes first, since a target near the end may lie beyond its old height.
    syncSizer()
    if (holder.assert()) syncOffset()
  }

  function jumpTo(target: ScrollTarget) {
    announceWrite('jump')
    holder.arm(target)
    assertHold()
    readPosition()
  }

  // --- Where the reader is

  const position = shallowRef({ offset: plan.offset, viewportHeight: plan.viewportHeight })
  const distance = ref(0)
  // This reaches 120 pixels, `isAtBottom` only 48. Once settled, a reader at a distance of 80
  // still follows the end, though the bottom already counts as left.
  const isPinned = () => distance.value <= END_THRESHOLD_PX

  function readPosition() {
    const element = scrollElement.value
    if (!element) return
    position.value = { offset: element.scrollTop, viewportHeight: element.clientHeight }
    distance.value = distanceFromEnd(element)
  }
  useEventListener(scrollElement, 'scroll', readPosition, { passive: true })

  /** Runs before `readPosition`, while `distance` is still the one from before the change. */
  function followEnd(cause: DriftCause) {
    // With the reader at the end and 300 pixels appended, the old distance of 0 still counts as
    // pinned, where a fresh 300 would not. A hold has its own target, which following the end
    // would override.
    if (!isPinned() || holder.isHolding()) return
    announceWrite(cause)
    // The total size lies past the furthest scroll position, and the browser's clamp turns it into
    // the very end.
    scrollTo(totalSize.value)
  }

  useEventListener('resize', () => {
    followEnd('reflow')
    readPosition()
  })

  watch(
    [totalSize, () => keys.value.at(-1), virtualizer, scrollElement],
    ([size, lastKey], [sizeBefore, lastKeyBefore]) => {
      assertHold()
      // An append usually changes the size as well, so the key is tested first, or the append
      // would be noted as a follow. Rows added at the top leave the last key alone and count as
      // `follow`.
      if (lastKey !== lastKeyBefore) followEnd('append')
      else if (size !== sizeBefore) followEnd('follow')
      readPosition()
    },
    { flush: 'post' },
  )

  onMounted(() => {
    // The bridge ignores heights while there is no scroll element, so this waits for the mount. It
    // comes before the hold, which then finds its target among remembered heights and not among
    // estimates.
    adapter.preload()
    announceWrite('restore')
    assertHold()
    readPosition()
  })

  function capture(): TranscriptThreadState {
    const state = adapter.capture()
    const { viewportHeight } = position.value
    const { measurementKey } = state
    return { conversationId, state, viewportHeight, measurementKey, rowRevisions: {}, savedAt: Date.now() }
  }

  return {
    scrollElement,
    sizerElement,
    plan,
    adapter,
    items: computed(() => virtualizer.value.getVirtualItems()),
    position,
    isSettling,
    isScrolling: computed(() => virtualizer.value.isScrolling),
    isAtBottom: computed(() => isSettling.value || distance.value <= AWAY_PX),
    isHolding: holder.isHolding,
    isPinned,
    startOf: bridge.startOf,
    rowAt: bridge.itemAt,
    spanAt: (index: number) => virtualizer.value.measurementsCache[index] ?? null,
    visibleRange: () => virtualizer.value.range,
    jumpTo,
    jumpToLatest: () => jumpTo({ kind: 'end' }),
    capture,
  }
}
