import { computed, type Ref } from 'vue'
import {
  buildMessageIndexGroups,
  indexKeyAtRow,
  isSameIndex,
  type MessageIndexGroup,
} from '../../message-index/messageIndex'
import { readingBand, readingRowIndex } from '../../message-index/readingBand'
import type { TranscriptRow } from '../../transcript-rows/transcriptRows'
import type { TranscriptScroll } from './useTranscriptScroll'

const ON_SCREEN_PX = 24

/** Reports own messages, the current one and the visible ones to the message index. */
export function useIndexSignals({
  rows,
  scroll,
  topInset,
  bottomInset,
}: {
  rows: Ref<TranscriptRow[]>
  scroll: TranscriptScroll
  topInset: () => number
  bottomInset: () => number
}) {
  const index = computed<MessageIndexGroup[]>((previous) => {
    const next = buildMessageIndexGroups(rows.value)
    return previous && isSameIndex(previous, next) ? previous : next
  })

  const viewport = computed(() => ({
    scrollOffset: scroll.position.value.offset,
    viewportHeight: scroll.position.value.viewportHeight,
    topInset: topInset(),
    bottomInset: bottomInset(),
  }))

  const activeKey = computed(() => {
    const isVisible = viewport.value.viewportHeight > 0
    const row = isVisible
      ? readingRowIndex({ rowAt: scroll.rowAt, ...viewport.value })
      : (scroll.visibleRange()?.startIndex ?? 0)
    return indexKeyAtRow(index.value, row)
  })

  const onScreenKeys = computed<string[]>((previous = []) => {
    if (viewport.value.viewportHeight <= 0) return previous
    const band = readingBand(viewport.value)
    const first = scroll.rowAt(band.top)?.index ?? 0
    const last = scroll.rowAt(band.bottom)?.index ?? first
    const keys = rows.value.slice(first, last + 1).flatMap((row, i) => {
      if (row.kind !== 'message' || row.message.role !== 'USER') return []
      const span = scroll.spanAt(first + i)
      if (!span) return []
      const overlap = Math.min(span.end, band.bottom) - Math.max(span.start, band.top)
      return overlap >= Math.min(ON_SCREEN_PX, span.end - span.start) ? [row.key] : []
    })
    return keys.length === previous.length && keys.every((key, i) => key === previous[i]) ? previous : keys
  })

  return { index, activeKey, onScreenKeys }
}
