export type DrawerDirection = 'top' | 'bottom' | 'left' | 'right'

/** Scroll position and range of a container, along the drawer's axis. */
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

/** +1 if the drawer closes downwards or to the right, else -1. */
export const closingSign = (direction: DrawerDirection) =>
  direction === 'bottom' || direction === 'right' ? 1 : -1

/** Decides whether a movement scrolls the content or drags the drawer. Undefined while it is too short. */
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
