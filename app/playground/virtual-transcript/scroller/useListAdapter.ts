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

const LAZY_BLOCKS = '.chat-markdown-virtual .answer-block'

/** Owns the heights: measures mounted rows, reports them to the bridge, and remembers them for a return. */
export function useListAdapter(options: ListAdapterOptions) {
  const { measurementKey, bridge } = options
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
    if (key === undefined || height === 0) return
    heights.set(key, height)
    const anchor = options.preservesAnchor() ? currentAnchor() : null
    if (anchor?.type !== 'item') return bridge.setItemSize(key, height)

    const startBefore = bridge.startOf(anchor.itemKey) ?? 0
    bridge.setItemSize(key, height)
    correctNextFrame((bridge.startOf(anchor.itemKey) ?? 0) - startBefore)
  }

  /** By a distance, not to a position: the reader may scroll on in the meantime. */
  function correctNextFrame(distance: number) {
    lateCorrection += distance
    cancelAnimationFrame(correctionFrame)
    correctionFrame = requestAnimationFrame(() => {
      const element = bridge.getScrollElement()
      if (element && lateCorrection !== 0 && options.preservesAnchor()) {
        options.scrollTo(element.scrollTop + lateCorrection)
      }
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

  function keepBlockHeights(row: HTMLElement, key: string) {
    const blocks = Array.from(
      row.querySelectorAll(LAZY_BLOCKS),
      (block) => block.getBoundingClientRect().height,
    )
    if (blocks.length > 0) blockHeights.set(key, blocks)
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
    detach(row: HTMLElement, key: string) {
      keepBlockHeights(row, key)
      mounted.delete(row)
      observer.unobserve(row)
    },
    preload() {
      for (const [key, height] of heights) bridge.setItemSize(key, height)
    },
    capture(): ThreadState {
      for (const [row, key] of mounted) keepBlockHeights(row, key)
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
