import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
export interface Box {
  top: number
  left: number
  width: number
  height: number
}

type Size = Pick<Box, 'width' | 'height'>

/** The anchor's box, grown by the padding and clipped to the viewport. */
export function spotlightHole(anchor: Box, padding: number, viewport: Size): Box {
  const top = Math.max(0, anchor.top - padding)
  const left = Math.max(0, anchor.left - padding)
  const right = Math.min(viewport.width, anchor.left + anchor.width + padding)
  const bottom = Math.min(viewport.height, anchor.top + anchor.height + padding)
  return { top, left, width: Math.max(0, right - left), height: Math.max(0, bottom - top) }
}

export const holeRadius = (anchor: Size, cornerRadius: number, padding: number) =>
  Math.min(cornerRadius, anchor.width / 2, anchor.height / 2) + padding

/** Above, below, left and right of the hole. */
export function stripsAround(hole: Box, viewport: Size): Box[] {
  const bottom = hole.top + hole.height
  const right = hole.left + hole.width
  return [
    { top: 0, left: 0, width: viewport.width, height: hole.top },
    { top: bottom, left: 0, width: viewport.width, height: viewport.height - bottom },
    { ...hole, left: 0, width: hole.left },
    { ...hole, left: right, width: viewport.width - right },
  ]
}

/** If the anchor is a plain wrapper, uses the radius of the descendant that nearly fills it. */
export const cornerRadiusOf = memoizeByObject(
  (element: HTMLElement) => ownRadius(element) || innerRadius(element),
)

function ownRadius(element: Element): number {
  return Number.parseFloat(getComputedStyle(element).borderTopLeftRadius) || 0
}

function innerRadius(element: HTMLElement): number {
  const outer = element.getBoundingClientRect()
  const filling = [...element.querySelectorAll('*')].filter((descendant) => {
    const { width, height } = descendant.getBoundingClientRect()
    return width >= outer.width * 0.9 && height >= outer.height * 0.8
  })
  return Math.max(0, ...filling.map(ownRadius))
}
