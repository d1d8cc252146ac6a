/** Whether a press landed on the pressed element's own scroll bar; right-to-left pages have it on the left. */
export function isOnScrollBar({ target, clientX, clientY }: MouseEvent): boolean {
  if (!(target instanceof HTMLElement)) return false
  const box = target.getBoundingClientRect()
  const x = clientX - box.left - target.clientLeft
  const y = clientY - box.top - target.clientTop
  return x < 0 || x >= target.clientWidth || y >= target.clientHeight
}
