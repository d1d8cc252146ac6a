import type { StartStep } from '../runtime/StartStep'

/** Two clicks of a double click are no farther apart, while neighbouring buttons are. */
const DOUBLE_CLICK_PX = 8

/** The second click of a double click isn't for what has moved under the pointer since the first. */
export const ignoreStrayClicks: StartStep = () => {
  let first = { control: null as Element | null, x: 0, y: 0 }
  const ignoreStray = (event: MouseEvent) => {
    const { clientX: x, clientY: y, detail, target, type } = event
    const control = target instanceof Element ? target.closest('button, a') : null
    const isSecond = detail > 1 && Math.hypot(x - first.x, y - first.y) < DOUBLE_CLICK_PX
    if (isSecond && control !== first.control) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else if (type === 'click') {
      first = { control, x, y }
    }
  }
  for (const type of ['mousedown', 'click', 'dblclick'] as const)
    document.addEventListener(type, ignoreStray, { capture: true })
}
