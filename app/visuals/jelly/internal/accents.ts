/** How far a cycle of `period` seconds has come, from 0 to 1. */
export const phase = (t: number, period: number) => (((t % period) + period) % period) / period

/** A wave between -1 and 1. */
export const wave = (t: number, period: number, shift = 0) => Math.sin((2 * Math.PI * t) / period + shift)

/** A soft accent around `centre`. */
export const bump = (p: number, centre: number, width: number) => Math.exp(-(((p - centre) / width) ** 2))

export const clamp01 = (value: number) => Math.min(1, Math.max(0, value))

/** Fades in and out. */
export const inAndOut = (n: number, fadeIn: number, fadeOut: number) =>
  clamp01(n / fadeIn) * clamp01((1 - n) / fadeOut)

/** Transforms are written from the last to the first that acts. */
export const translate = (x: number, y: number) => `translate(${x.toFixed(1)} ${y.toFixed(1)})`
export const rotate = (degrees: number, [x, y] = [0, 0]) => `rotate(${degrees.toFixed(2)} ${x} ${y})`
export const scaleAbout = ([x, y]: readonly [number, number], sx: number, sy = sx) =>
  `translate(${x} ${y}) scale(${sx.toFixed(3)} ${sy.toFixed(3)}) translate(${-x} ${-y})`
