/** Whether a pointer event hit the target's scroll bar, which is on the left in right-to-left pages. */
export function isOnScrollBar({ target, clientX, clientY }: MouseEvent): boolean {
  if (!(target instanceof HTMLElement)) return false
  const box = target.getBoundingClientRect()
  const x = clientX - box.left - target.clientLeft
  const y = clientY - box.top - target.clientTop
  return x < 0 || x >= target.clientWidth || y >= target.clientHeight
}
