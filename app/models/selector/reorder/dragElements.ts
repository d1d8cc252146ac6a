import { prefersReducedMotion } from '@/foundation/preferences/reducedMotion'
import type { Box, Point } from './dragGeometry'

const SLIDE = { duration: 220, easing: 'cubic-bezier(0.22, 1, 0.36, 1)' }
const CLICK_SWALLOW_MS = 400

export function keyedElements(container: HTMLElement | null | undefined): Map<string, HTMLElement> {
  const elements = container?.querySelectorAll<HTMLElement>('[data-reorder-key]') ?? []
  return new Map([...elements].map((element) => [element.dataset.reorderKey!, element]))
}

/** The element's layout position, without its transform. */
export function layoutBox(element: HTMLElement): Box {
  const { left, top, right, bottom } = element.getBoundingClientRect()
  const { e: x, f: y } = new DOMMatrixReadOnly(getComputedStyle(element).transform)
  return { left: left - x, top: top - y, right: right - x, bottom: bottom - y }
}

export const translation = ({ x, y }: Point) => `translate3d(${x}px, ${y}px, 0)`

/** Resolves once the element has slid from the offset into its slot. */
export async function slideIntoSlot(element: HTMLElement, offset: Point) {
  if ((!offset.x && !offset.y) || prefersReducedMotion()) return
  const slide = element.animate({ transform: [translation(offset), 'none'] }, SLIDE)
  await Promise.allSettled([slide.finished])
}

export function lift(element: HTMLElement, pointerId: number) {
  for (const slide of element.getAnimations()) slide.cancel()
  Object.assign(element.style, { zIndex: '30', willChange: 'transform' })
  Object.assign(document.body.style, { userSelect: 'none', cursor: 'grabbing' })
  try {
    element.setPointerCapture(pointerId)
  } catch {
    // The pointer is gone already; its last event ends the drag.
  }
}

/** Puts a lifted element back; it stays above the others while it slides from the offset. */
export async function putDown(element: HTMLElement | undefined, offset: Point = { x: 0, y: 0 }) {
  Object.assign(document.body.style, { userSelect: '', cursor: '' })
  if (!element) return
  Object.assign(element.style, { transform: '', willChange: '' })
  await slideIntoSlot(element, offset)
  const isLiftedAgain = element.style.willChange !== ''
  if (!isLiftedAgain) element.style.zIndex = ''
}

/** Suppresses the click after a drag. */
export function swallowNextClick(isStillPressed: boolean) {
  const done = new AbortController()
  const options = { capture: true, signal: done.signal }
  const expire = () => setTimeout(() => done.abort(), CLICK_SWALLOW_MS)

  function swallow(event: Event) {
    event.stopPropagation()
    event.preventDefault()
    done.abort()
  }
  addEventListener('click', swallow, options)
  // Touch drags send no click, so the next press ends the suppression.
  addEventListener('pointerdown', () => done.abort(), options)
  if (isStillPressed) addEventListener('pointerup', expire, options)
  else expire()
}
