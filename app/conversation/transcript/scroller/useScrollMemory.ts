import type { Virtualizer } from '@tanstack/vue-virtual'
import {
  getTranscriptSnapshot,
  saveTranscriptSnapshot,
  transcriptSnapshotToken,
} from '@/server-state/messages/transcriptSnapshots'
import type { TranscriptRow } from '../../transcript-rows/transcriptRows'
import { planScrollRestore, type ScrollRestorePlan } from './scrollRestorePlan'
import { measurementRevision, type RowHeights } from './useRowHeights'

export interface ScrollMemoryOptions {
  conversationId: string
  rows: () => readonly TranscriptRow[]
  rowOf: (key: string) => TranscriptRow | undefined
  heights: RowHeights
  /** Start at the first message instead of the newest, if no position is stored. */
  startsAtFirst: boolean
  paddingStart: number
  paddingEnd: number
}

const END_THRESHOLD_PX = 120

export type ScrollMemory = ReturnType<typeof useScrollMemory>

/** Restores scroll position and row heights on mount, and saves them on unmount. */
export function useScrollMemory({
  conversationId,
  rows,
  rowOf,
  heights,
  startsAtFirst,
  ...padding
}: ScrollMemoryOptions) {
  const token = transcriptSnapshotToken(conversationId)
  const saved = getTranscriptSnapshot(conversationId)

  const remembered = planScrollRestore({
    threadState: saved && {
      ...saved.state,
      itemHeights: stillValid(saved.state.itemHeights, saved.rowRevisions),
    },
    measurementKey: heights.measurementKey.value,
    keys: rows().map(({ key }) => key),
    estimateOf: (index) => heights.estimateOf(rows()[index]),
    gap: 0,
    viewportHeight: saved?.viewportHeight ?? 0,
    endThresholdPx: END_THRESHOLD_PX,
    ...padding,
  })
  const plan: ScrollRestorePlan =
    startsAtFirst && !saved ? { ...remembered, intent: 'restore', target: { kind: 'none' } } : remembered

  function stillValid(itemHeights: Record<string, number>, revisions: Record<string, string>) {
    const valid = Object.entries(itemHeights).filter(([key]) => {
      const row = rowOf(key)
      return row && measurementRevision(row) === revisions[key]
    })
    return Object.fromEntries(valid)
  }

  /** The revision of each row's height, and whether it was measured or estimated. */
  const marks = new Map<string, { revision: string; isMeasured: boolean }>()
  for (const { key } of plan.seed) mark(key)

  function mark(key: string, isMeasured = true) {
    const row = rowOf(key)
    if (row) marks.set(key, { revision: measurementRevision(row), isMeasured })
  }

  /** Reads nothing from the DOM, which would lay out the page that is being left. */
  function save(
    virtualizer: Virtualizer<HTMLElement, HTMLElement, string>,
    { offset, viewportHeight, distance }: { offset: number; viewportHeight: number; distance: number },
  ) {
    for (const [key, row] of virtualizer.elementsCache) if (row.isConnected) mark(key)

    const top = virtualizer.getVirtualItemForOffset(offset)
    const measurementKey = heights.measurementKey.value
    const rowRevisions: Record<string, string> = {}
    const itemHeights: Record<string, number> = {}
    for (const row of rows()) {
      const revision = measurementRevision(row)
      const known = marks.get(row.key)
      const height = virtualizer.itemSizeCache.get(row.key) ?? 0
      rowRevisions[row.key] = revision
      if (known?.isMeasured && known.revision === revision && height > 0) itemHeights[row.key] = height
    }
    const state = {
      threadKey: conversationId,
      measurementKey,
      outerAnchor:
        distance <= END_THRESHOLD_PX || !top
          ? ({ type: 'bottom', distanceFromBottomPx: distance } as const)
          : ({ type: 'item', itemKey: top.key, offsetWithinItemPx: offset - top.start } as const),
      itemHeights,
      markdownStates: {},
    }
    saveTranscriptSnapshot(
      conversationId,
      {
        conversationId,
        state,
        viewportHeight,
        measurementKey,
        rowRevisions,
        savedAt: Date.now(),
      },
      token,
    )
  }

  return { plan, marks, mark, save }
}
