export type DrawerDirection = 'top' | 'bottom' | 'left' | 'right'

/** Where a scroll container stands on the drawer's axis, and how far it can go. */
export interface ScrollRange {
  position: number
  min: number
  max: number
}

type GestureReason =
  | 'cross-axis'
  | 'content-scrolls'
  | 'pull-at-edge'
  | 'open-direction'
  | 'static-body'
  | 'not-dismissible'
  | 'open-grace'
  | 'selection'

export interface GestureDecision {
  mode: 'scroll' | 'drag'
  reason: GestureReason
}

const DECISION_PX = 4
const EDGE_TOLERANCE_PX = 1

export const isVertical = (direction: DrawerDirection) => direction === 'top' || direction === 'bottom'

/** +1 where moving down or right closes the drawer. */
export const closingSign = (direction: DrawerDirection) =>
  direction === 'bottom' || direction === 'right' ? 1 : -1

/** Whether a movement scrolls the drawer's content or drags the drawer; nothing while it is too short to tell. */
export function classifyDrawerGesture(
  direction: DrawerDirection,
  dx: number,
  dy: number,
  scrollers: ScrollRange[],
): GestureDecision | undefined {
  const [along, across] = isVertical(direction) ? [dy, dx] : [dx, dy]
  if (Math.max(Math.abs(along), Math.abs(across)) < DECISION_PX) return undefined
  if (Math.abs(across) >= Math.abs(along)) return { mode: 'scroll', reason: 'cross-axis' }

  const movingSign = along > 0 ? 1 : -1
  if (movingSign === closingSign(direction)) {
    const canStillScroll = scrollers.some(({ position, min, max }) =>
      movingSign > 0 ? position - min > EDGE_TOLERANCE_PX : max - position > EDGE_TOLERANCE_PX,
    )
    return canStillScroll
      ? { mode: 'scroll', reason: 'content-scrolls' }
      : { mode: 'drag', reason: 'pull-at-edge' }
  }
  const canScroll = scrollers.some(({ min, max }) => max - min > EDGE_TOLERANCE_PX)
  return canScroll ? { mode: 'scroll', reason: 'open-direction' } : { mode: 'drag', reason: 'static-body' }
}
