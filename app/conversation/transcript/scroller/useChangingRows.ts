import type { Virtualizer } from '@tanstack/vue-virtual'
import { nextTick, onScopeDispose, type Ref, watch } from 'vue'
import type { TranscriptRow } from '../../transcript-rows/transcriptRows'
import type { ScrollTarget } from './scrollRestorePlan'
import type { EndFollowing } from './useEndFollowing'
import { measurementRevision, type RowHeights } from './useRowHeights'
import type { RowLookup } from './useRowLookup'
import type { ScrollMemory } from './useScrollMemory'

interface ChangingRowsOptions {
  rows: Ref<TranscriptRow[]>
  lookup: RowLookup
  heights: RowHeights
  memory: ScrollMemory
  virtualizer: Ref<Virtualizer<HTMLElement, HTMLElement, string>>
  following: EndFollowing
  /** The scroll offset. */
  offset: () => number
  isHolding: () => boolean
  hold: (target: ScrollTarget) => void
  release: () => void
}

/** Keeps row heights and scroll position correct when rows change. */
export function useChangingRows({
  rows,
  lookup: { keys, indexOf, currentRows },
  heights,
  memory,
  virtualizer,
  following,
  offset,
  isHolding,
  hold,
  release,
}: ChangingRowsOptions) {
  watch(keys, (current, previous) => {
    const remaining = new Set(current)
    for (const key of previous) {
      if (remaining.has(key)) continue
      memory.marks.delete(key)
      heights.forget(key)
    }
    if (following.isFollowing() || isHolding()) return
    // The virtualiser anchors the first visible row, unless that was removed.
    const shown = rowsInPage()
    const first = shown.find(({ bottom }) => bottom > 0)
    if (!first || remaining.has(first.key)) return
    const left = shown.filter(({ key }) => remaining.has(key))
    const anchor = left.find(({ bottom }) => bottom > 0) ?? left.at(-1)
    if (anchor) void nextTick().then(() => hold({ kind: 'anchor', key: anchor.key, delta: -anchor.top }))
  })

  /** Positions of rendered rows relative to the viewport. */
  function rowsInPage() {
    const viewTop = following.scrollElement.value?.getBoundingClientRect().top ?? 0
    return [...virtualizer.value.elementsCache]
      .filter(([, element]) => element.isConnected)
      .map(([key, element]) => {
        const { top, bottom } = element.getBoundingClientRect()
        return { key, top: top - viewTop, bottom: bottom - viewTop }
      })
      .sort((a, b) => a.top - b.top)
  }

  // Updates the estimated height of an answer that streams below the viewport.
  watch(rows, () => reestimateTail(), { flush: 'post' })

  function reestimateTail({ force = false } = {}) {
    const index = currentRows().findLastIndex((row) => row.kind === 'message')
    const row = currentRows()[index]
    const isDrawn = () => virtualizer.value.getVirtualItems().some((item) => item.index === index)
    if (row?.kind !== 'message' || isDrawn()) return
    const revision = measurementRevision(row)
    const known = memory.marks.get(row.key)
    if (known?.isMeasured && known.revision === revision) return
    if (!force && (known?.revision === revision || (!known && row.message.isStreaming))) return
    virtualizer.value.resizeItem(index, heights.estimateOf(row))
    memory.mark(row.key, false)
  }

  /** Keeps the text at the top of the view there while the heights of all rows change. */
  function holdPlace() {
    const top = virtualizer.value.getVirtualItemForOffset(offset())
    if (!top || following.isFollowing() || isHolding()) return
    const share = (offset() - top.start) / top.size
    hold({ kind: 'anchor', key: keys.value[top.index]!, delta: 0, share })
  }

  let width = 0
  // Observers are called in the order of their creation, in Firefox of their first use: this one while the rows'
  // old heights are still known.
  const widthObserver = new ResizeObserver(([entry]) => {
    if (width && entry!.contentRect.width !== width) holdPlace()
    width = entry!.contentRect.width
  })
  watch(following.scrollElement, (element) => element && widthObserver.observe(element), { flush: 'sync' })
  onScopeDispose(() => widthObserver.disconnect())

  // Changes of width or fonts invalidate all heights.
  watch(heights.measurementKey, async () => {
    holdPlace()
    heights.forgetAll()
    memory.marks.clear()
    virtualizer.value.measure()
    await nextTick()
    for (const [key, element] of virtualizer.value.elementsCache) {
      const index = indexOf(key)
      if (index === undefined || !element.isConnected) continue
      virtualizer.value.resizeItem(index, element.offsetHeight)
      memory.mark(key)
    }
    following.resized()
    await nextTick()
    // An answer that is being written would take the place along as it grows.
    if (currentRows().some((row) => row.kind === 'message' && row.message.isStreaming)) release()
  })

  return { reestimateTail }
}
