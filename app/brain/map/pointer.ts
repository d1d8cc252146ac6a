import { brainHitRadius } from './labels/labelSizes'
import type { PlacedLabel } from './labels/placeLabels'
import type { MapNode } from './scene'
import type { BrainGraphTuning } from './tuning'
import { distance, type Point, toScreen, type Viewport } from './viewport'

interface PointerHandlers {
  nodeAt: (point: Point) => MapNode | undefined
  onPress: (node: MapNode | undefined) => void
  onClick: (node: MapNode | undefined) => void
  onHover: (node: MapNode | undefined) => void
  onCameraMove: () => void
}

const CLICK_TOLERANCE_PX = 6

/** force-graph's own hit testing is up to 800 ms old, and it ignores clicks after 1 px of movement. */
export function listenToPointer(element: HTMLElement, handlers: PointerHandlers, signal: AbortSignal) {
  const { nodeAt, onPress, onClick, onHover, onCameraMove } = handlers
  let press: { point: Point; node: MapNode | undefined } | null = null
  let isFirstOnNode = false

  const pointOf = (event: PointerEvent) => ({ x: event.offsetX, y: event.offsetY })
  function on<Name extends keyof HTMLElementEventMap>(
    name: Name,
    listener: (event: HTMLElementEventMap[Name]) => void,
  ) {
    element.addEventListener(name, listener, { passive: true, capture: true, signal })
  }

  on('pointerdown', (event) => {
    // A second finger makes it a pinch.
    if (!event.isPrimary) onCameraMove()
    press =
      event.isPrimary && event.button === 0 ? { point: pointOf(event), node: nodeAt(pointOf(event)) } : null
    if (event.isPrimary) isFirstOnNode = !!press?.node
    onPress(press?.node)
  })
  // force-graph drags the node under the first finger, which blocks zooming. A pinch ends the drag.
  on('touchstart', ({ target, touches: [first, second, third] }) => {
    if (!isFirstOnNode || !first || !second || third) return
    target?.dispatchEvent(new TouchEvent('touchend', { changedTouches: [first] }))
  })
  on('pointermove', (event) => {
    if (press && distance(press.point, pointOf(event)) > CLICK_TOLERANCE_PX) {
      if (!press.node) onCameraMove()
      press = null
    }
    if (event.pointerType !== 'touch' && !event.buttons) onHover(nodeAt(pointOf(event)))
  })
  function release() {
    if (press) onClick(press.node)
    press = null
  }
  // After a tap, a click follows. It would hit whatever has opened under the finger by then.
  on('pointerup', ({ pointerType }) => pointerType !== 'touch' && release())
  on('click', release)
  on('pointercancel', () => {
    press = null
  })
  on('pointerleave', () => onHover(undefined))
  on('wheel', onCameraMove)
}

interface Drawn {
  nodes: MapNode[]
  labels: PlacedLabel[]
  viewport: Viewport
  tuning: BrainGraphTuning
}

/** Returns the nearest disc at the point, else the node whose label is there. */
export function findNodeAt(point: Point, { nodes, labels, viewport, tuning }: Drawn): MapNode | undefined {
  const gapTo = (node: MapNode) => distance(point, toScreen(node, viewport))
  const [nearest] = nodes
    .filter((node) => gapTo(node) <= brainHitRadius(node.radius, tuning.collar, viewport.scale, tuning))
    .sort((one, other) => gapTo(one) - gapTo(other))
  const label = labels.find(
    ({ box }) => point.x >= box.left && point.x <= box.right && point.y >= box.top && point.y <= box.bottom,
  )
  return nearest ?? label?.node
}
