import { type FunctionalComponent, h } from 'vue'
import type { JellyProp } from './JellyStateSpec'

/** One drawn part as it looks at a moment; it is moved by writing to its element. */
export const JellyPart: FunctionalComponent<{ part: JellyProp; t: number }> = ({ part, t }) => {
  const now = part.anim?.(t)
  return h(part.tag, {
    ...(part.tag === 'path' ? { d: now?.d ?? part.d } : { cx: part.cx, cy: part.cy, r: part.r }),
    fill: part.fill ? 'currentColor' : 'none',
    'fill-rule': part.evenodd ? 'evenodd' : undefined,
    stroke: part.sw ? 'currentColor' : undefined,
    'stroke-width': part.sw,
    opacity: (now?.opacity ?? part.opacity)?.toFixed(3),
    transform: now?.transform ?? part.transform,
  })
}
JellyPart.props = ['part', 't']
