/*
 * Paints circles and paths with the colours already set on the context. For each prop, the values
 * its animation gives for the moment replace the fixed ones, and its own transform applies inside
 * that of the group. Each prop restores the context, so none affects the next.
 */
import type { JellyProp } from '../internal/JellyStateSpec'

type Context = OffscreenCanvasRenderingContext2D

/** Props at a moment, as `JellyPart` shows them. `groupTransform` moves them all. */
export function drawProps(context: Context, props: JellyProp[] | undefined, t: number, groupTransform = '') {
  for (const prop of props ?? []) {
    const now = prop.anim?.(t)
    // A circle starts from an empty path and gets its arc below.
    const shape = new Path2D(prop.tag === 'path' ? (now?.d ?? prop.d) : undefined)
    if (prop.tag === 'circle') shape.arc(prop.cx, prop.cy, prop.r, 0, 2 * Math.PI)

    context.save()
    applySvgTransform(context, `${groupTransform} ${now?.transform ?? prop.transform ?? ''}`)
    // Canvas ignores a negative alpha and would keep the previous one, so a fade that overshoots
    // is stopped at 0.
    context.globalAlpha = Math.max(0, now?.opacity ?? prop.opacity ?? 1)
    if (prop.fill) context.fill(shape, prop.evenodd ? 'evenodd' : 'nonzero')
    if (prop.sw) {
      context.lineWidth = prop.sw
      context.stroke(shape)
    }
    context.restore()
  }
}

/** In a worker, `DOMMatrix` doesn't parse strings. */
function applySvgTransform(context: Context, transform: string) {
  for (const [, name, values] of transform.matchAll(/(\w+)\(([^)]*)\)/g)) {
    // Numbers have to be separated by single spaces. `rotate(90 10 20)` turns by 90 degrees about
    // (10, 20); a lone scale factor counts for both axes.
    const [first = 0, second, third] = values!.split(' ').map(Number)
    if (name === 'translate') context.translate(first, second ?? 0)
    if (name === 'scale') context.scale(first, second ?? first)
    if (name === 'rotate') {
      const [x, y] = [second ?? 0, third ?? 0]
      context.translate(x, y)
      context.rotate((first * Math.PI) / 180)
      context.translate(-x, -y)
    }
  }
}
