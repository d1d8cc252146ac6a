import { type CompensationMode, distanceFromEnd, END_THRESHOLD_PX, type RowVirtualizer } from './compensation'

interface BridgeOptions {
  virtualizer: RowVirtualizer
  getScrollElement: () => HTMLElement | null
  indexOf: (key: string) => number | undefined
  getMode: () => CompensationMode
  isHolding: () => boolean
  /** Brings the sizer to the virtualiser's total size, then sets the scroll top. */
  scrollTo: (offset: number) => void
  onItemSize: () => void
  onScrollWrite: () => void
}

export type VirtualizerBridge = ReturnType<typeof createVirtualizerBridge>

const SMALLEST_CHANGE_PX = 0.5

/** Hands measured heights to the virtualiser, and in mode `self` corrects the scroll top in the same turn. */
export function createVirtualizerBridge(options: BridgeOptions) {
  const { virtualizer, getScrollElement } = options

  function itemOf(key: string) {
    // Asking for the total size rebuilds the measurement cache.
    virtualizer.getTotalSize()
    return virtualizer.measurementsCache[options.indexOf(key) ?? -1]
  }

  /** `growthAbove` is the part of the change that lies above the reader's text, in a row that straddles the top. */
  function setItemSize(key: string, size: number, growthAbove = 0) {
    const item = itemOf(key)
    const element = getScrollElement()
    if (!item || !element) return
    const { index, start, end, size: previous } = item
    const delta = size - previous
    if (previous !== 0 && Math.abs(delta) < SMALLEST_CHANGE_PX) return
    options.onItemSize()

    // A measured row that straddles the top grows below the reader's eye; an estimate was wrong as a whole.
    const { scrollTop } = element
    const isAbove = virtualizer.itemSizeCache.has(key) ? end <= scrollTop : start < scrollTop
    const wasNearEnd = distanceFromEnd(element) <= END_THRESHOLD_PX
    virtualizer.resizeItem(index, size)

    if (options.getMode() !== 'self' || delta === 0 || options.isHolding()) return
    const correction = isAbove ? delta : growthAbove
    const followsEnd = wasNearEnd && !isAbove
    if (correction === 0 && !followsEnd) return
    options.onScrollWrite()
    options.scrollTo(followsEnd ? virtualizer.getTotalSize() : scrollTop + correction)
  }

  return {
    getScrollElement,
    setItemSize,
    startOf: (key: string) => itemOf(key)?.start ?? null,
    sizeOf: (key: string) => itemOf(key)?.size ?? null,
    itemAt: (offset: number) => virtualizer.getVirtualItemForOffset(offset) ?? null,
  }
}
