/*
 * Measures rows as they mount or resize and passes their heights on through the bridge, while
 * keeping row and block heights by key for the next visit. `preload` hands over the remembered
 * heights, `attach` and `detach` bracket a row's time in the document, and `capture` turns the
 * same maps into a saved state. While the anchor is to be preserved, the shift that a new height
 * causes is gathered and applied in the next frame.
 */
import { onScopeDispose, type Ref, watch } from 'vue'
import type { TranscriptThreadState } from '@/server-state/messages/transcriptSnapshots'
import { distanceFromEnd, END_THRESHOLD_PX } from './compensation'
import type { VirtualizerBridge } from './virtualizerBridge'

type ThreadState = TranscriptThreadState['state']

interface ListAdapterOptions {
  threadKey: string
  measurementKey: Ref<string>
  saved: ThreadState | null
  bridge: VirtualizerBridge
  preservesAnchor: () => boolean
  scrollTo: (offset: number) => void
}

export type ListAdapter = ReturnType<typeof useListAdapter>

const LAZY_BLOCKS = '.lazy-blocks .answer-block'

/** Owns the heights: measures mounted rows, reports them to the bridge, and remembers them for a return. */
export function useListAdapter(options: ListAdapterOptions) {
  const { measurementKey, bridge } = options
  // Saved heights hold only for the setting they were measured under, so a different key starts
  // with empty maps.
  const saved = options.saved?.measurementKey === measurementKey.value ? options.saved : null
  const heights = new Map(Object.entries(saved?.itemHeights ?? {}))
  const blockHeights = new Map(Object.entries(saved?.markdownStates ?? {}))
  const mounted = new Map<HTMLElement, string>()
  let lateCorrection = 0
  let correctionFrame = 0

  const observer = new ResizeObserver((entries) => {
    for (const { target } of entries) measure(target as HTMLElement)
  })

  function measure(row: HTMLElement) {
    const key = mounted.get(row)
    const height = row.offsetHeight
    // A detached row has no key, and a row without layout, such as a hidden one, reads 0. Neither
    // may overwrite a remembered height.
    if (key === undefined || height === 0) return
    heights.set(key, height)
    const growthAbove = measureBlocks(row, key)
    const anchor = options.preservesAnchor() ? currentAnchor() : null
    if (anchor?.type !== 'item') return bridge.setItemSize(key, height, growthAbove)

    // The anchor's start is read on both sides of the change, so the difference is what the rows
    // above it gained: a row above that goes from 100 to 140 gives 40, a row below gives 0.
    const startBefore = bridge.startOf(anchor.itemKey) ?? 0
    bridge.setItemSize(key, height)
    correctNextFrame((bridge.startOf(anchor.itemKey) ?? 0) - startBefore)
  }

  /** By a distance, not to a position: the reader may scroll on in the meantime. */
  function correctNextFrame(distance: number) {
    // Several rows may be measured before the frame comes. Their distances add up and one frame
    // applies the sum, 40 and -10 as 30.
    lateCorrection += distance
    cancelAnimationFrame(correctionFrame)
    correctionFrame = requestAnimationFrame(() => {
      const element = bridge.getScrollElement()
      if (element && lateCorrection !== 0 && options.preservesAnchor()) {
        options.scrollTo(element.scrollTop + lateCorrection)
      }
      // Cleared even when nothing was written, so that a distance dropped during a hold can't
      // surface later.
      lateCorrection = 0
    })
  }

  function currentAnchor(): ThreadState['outerAnchor'] {
    const element = bridge.getScrollElement()
    const distance = element ? distanceFromEnd(element) : 0
    const top = element && bridge.itemAt(element.scrollTop)
    if (!top || distance <= END_THRESHOLD_PX) return { type: 'bottom', distanceFromBottomPx: distance }
    return { type: 'item', itemKey: top.key, offsetWithinItemPx: element.scrollTop - top.start }
  }

  /** Lazy blocks take their real height as they enter the view. Returns the growth above the text already shown. */
  function measureBlocks(row: HTMLElement, key: string): number {
    const boxes = Array.from(row.querySelectorAll(LAZY_BLOCKS), (block) => block.getBoundingClientRect())
    if (boxes.length === 0) return 0
    const before = blockHeights.get(key) ?? []
    blockHeights.set(
      key,
      boxes.map(({ height }) => height),
    )

    const scrolledOut = (bridge.getScrollElement()?.scrollTop ?? 0) - (bridge.startOf(key) ?? 0)
    if (scrolledOut <= 0) return 0
    const viewTop = row.getBoundingClientRect().top + scrolledOut
    let growth = 0
    for (const [index, { top, height }] of boxes.entries()) {
      const change = height - (before[index] ?? height)
      // `top` already includes the growth of the blocks before it; taking that off gives the old
      // place. A block now at 130 after 50 of growth stood at 80, so with the view's top at 100
      // the loop goes on. The first unchanged block that stood at or below the top ends the sum.
      if (change === 0 && top - growth >= viewTop) break
      growth += change
    }
    return growth
  }

  function restoreBlockHeights(row: HTMLElement, key: string) {
    const known = blockHeights.get(key) ?? []
    row.querySelectorAll<HTMLElement>(LAZY_BLOCKS).forEach((block, index) => {
      if (known[index]) block.style.containIntrinsicBlockSize = `auto ${known[index]}px`
    })
  }

  watch(measurementKey, () => {
    heights.clear()
    blockHeights.clear()
    for (const row of mounted.keys()) measure(row)
  })

  onScopeDispose(() => {
    observer.disconnect()
    cancelAnimationFrame(correctionFrame)
  })

  return {
    attach(row: HTMLElement, key: string) {
      mounted.set(row, key)
      restoreBlockHeights(row, key)
      measure(row)
      // Rows also mount inside the observer's callback, where observing one raises a loop error.
      requestAnimationFrame(() => mounted.has(row) && observer.observe(row))
    },
    detach(row: HTMLElement) {
      mounted.delete(row)
      observer.unobserve(row)
    },
    preload() {
      for (const [key, height] of heights) bridge.setItemSize(key, height)
    },
    capture(): ThreadState {
      return {
        threadKey: options.threadKey,
        measurementKey: measurementKey.value,
        outerAnchor: currentAnchor(),
        itemHeights: Object.fromEntries(heights),
        markdownStates: Object.fromEntries(blockHeights),
      }
    },
  }
}
