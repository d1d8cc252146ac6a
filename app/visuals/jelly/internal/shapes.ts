/*
 * Small builders for SVG path strings and the props that wrap them. Coordinates are artwork units
 * with y pointing down, and `mirrored` flips x around 376.9, rounding to a tenth so that 753.8 -
 * 616 gives a tidy 137.8.
 */
import type { Point } from '../jellyMotion'
import type { JellyProp } from './JellyStateSpec'

type Box = [left: number, right: number, top: number, bottom: number]

export const filled = (d: string, more: Partial<JellyProp> = {}): JellyProp =>
  ({ tag: 'path', d, fill: true, ...more }) as JellyProp
export const stroked = (d: string, sw: number, anim?: JellyProp['anim']): JellyProp => ({
  tag: 'path',
  d,
  sw,
  anim,
})

export const line = (...points: Point[]) => `M${points.map(([x, y]) => `${x} ${y}`).join('L')}`

/** A ring that fills its box. */
export const ring = ([left, right, top, bottom]: Box, width: number) =>
  oval([left, right, top, bottom]) + oval([left + width, right - width, top + width, bottom - width])

function oval([left, right, top, bottom]: Box) {
  const rx = (right - left) / 2
  // Half an oval, used twice, since a single arc can't return to its own starting point.
  const arc = `a${rx.toFixed(1)} ${((bottom - top) / 2).toFixed(1)} 0 1 0`
  return `M${left.toFixed(1)} ${((top + bottom) / 2).toFixed(1)}${arc} ${(2 * rx).toFixed(1)} 0${arc} ${(-2 * rx).toFixed(1)} 0Z`
}

/**
 * `r` may be at most half the shorter side, or the straight edges run backwards.
 */
export const roundedBox = ([left, right, top, bottom]: Box, r: number) =>
  `M${left + r} ${top}H${right - r}a${r} ${r} 0 0 1 ${r} ${r}V${bottom - r}a${r} ${r} 0 0 1 ${-r} ${r}H${left + r}a${r} ${r} 0 0 1 ${-r} ${-r}V${top + r}a${r} ${r} 0 0 1 ${r} ${-r}Z`

/** The other side of the body. */
export const mirrored = (points: readonly Point[]): Point[] =>
  points.map(([x, y]) => [Math.round((753.8 - x) * 10) / 10, y])
