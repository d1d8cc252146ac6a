export type ScrollTarget =
  | { kind: 'none' }
  | { kind: 'end' }
  /** `delta`: distance of the scroll offset from the row's start, or from this share of its height. */
  | { kind: 'anchor'; key: string; delta: number; share?: number; align?: 'start' | 'center' }

type OuterAnchor =
  | { type: 'bottom'; distanceFromBottomPx: number }
  | { type: 'item'; itemKey: string; offsetWithinItemPx: number }

export interface SavedScroll {
  measurementKey: string
  outerAnchor: OuterAnchor | null
  itemHeights: Record<string, number>
}

interface MeasuredRow {
  index: number
  key: string
  start: number
  end: number
  size: number
  lane: 0
}

export interface ScrollRestorePlan {
  intent: 'land-at-end' | 'restore-at-end' | 'restore' | 'repair'
  offset: number
  seed: MeasuredRow[]
  viewportHeight: number
  target: ScrollTarget
  reason: string
}

export interface ScrollRestoreInput {
  threadState: SavedScroll | null
  measurementKey: string
  keys: readonly string[]
  estimateOf: (index: number) => number
  paddingStart: number
  paddingEnd: number
  gap: number
  viewportHeight: number
  endThresholdPx: number
}

export function planScrollRestore(input: ScrollRestoreInput): ScrollRestorePlan {
  const { threadState, measurementKey, keys, viewportHeight } = input
  if (!threadState) return landAtEnd('nothing remembered for this conversation')
  if (keys.length === 0) return landAtEnd('no rows to restore into')
  if (threadState.measurementKey && threadState.measurementKey !== measurementKey) {
    return landAtEnd(
      `layout changed (${threadState.measurementKey} → ${measurementKey}) — the seed would be wrong`,
    )
  }

  const { rows, end } = layOut(input, threadState.itemHeights)
  const seed = rows.filter((row) => isUsableHeight(threadState.itemHeights[row.key]))
  if (seed.length === 0) return landAtEnd('nothing was measured before leaving')

  const target = targetOf(threadState.outerAnchor, input.endThresholdPx)
  if (target.kind === 'end') {
    return {
      intent: 'restore-at-end',
      offset: Math.max(0, end + input.paddingEnd - viewportHeight),
      seed,
      viewportHeight,
      target,
      reason: 'was parked at the newest message — placed at the end of the new tail',
    }
  }
  if (target.kind === 'none') return landAtEnd('no anchor was recorded')

  const row = rows.find(({ key }) => key === target.key)
  if (!row) return landAtEnd('the anchored message is no longer loaded — cannot restore')
  return {
    intent: row.index === 0 ? 'restore' : 'repair',
    offset: Math.max(0, row.start + target.delta),
    seed,
    viewportHeight,
    target,
    reason: `anchored to ${target.key} (+${Math.round(target.delta)}px)`,
  }
}

function landAtEnd(reason: string): ScrollRestorePlan {
  return { intent: 'land-at-end', offset: 0, seed: [], viewportHeight: 0, target: { kind: 'end' }, reason }
}

function targetOf(anchor: OuterAnchor | null, endThresholdPx: number): ScrollTarget {
  if (!anchor) return { kind: 'none' }
  if (anchor.type === 'item') {
    return { kind: 'anchor', key: anchor.itemKey, delta: anchor.offsetWithinItemPx }
  }
  return { kind: anchor.distanceFromBottomPx <= endThresholdPx ? 'end' : 'none' }
}

function layOut(input: ScrollRestoreInput, heights: Record<string, number>) {
  let start = input.paddingStart
  let end = start
  const rows = input.keys.map((key, index): MeasuredRow => {
    const saved = heights[key]
    const size = isUsableHeight(saved) ? saved : input.estimateOf(index)
    end = start + size
    const row: MeasuredRow = { index, key, start, end, size, lane: 0 }
    start = end + input.gap
    return row
  })
  return { rows, end }
}

function isUsableHeight(height: number | undefined): height is number {
  return height !== undefined && Number.isFinite(height) && height > 0
}
