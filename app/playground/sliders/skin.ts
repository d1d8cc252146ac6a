import type { CSSProperties } from 'vue'

export interface SkinProps {
  min?: number
  max?: number
  step?: number
  label?: string
}

/** Places in percent, times in milliseconds, lengths in pixels. */
interface Particle {
  x: number
  y?: number
  delay: number
  duration?: number
  size?: number
  drift?: number
}

/** Styles for decorations, each a function of its index, so that every slider places them alike. */
export function scatter(count: number, place: (index: number) => Particle): CSSProperties[] {
  return Array.from({ length: count }, (_, index) => {
    const { x, y, delay, duration, size, drift } = place(index)
    return {
      insetInlineStart: `${x}%`,
      top: withUnit(y, '%'),
      animationDelay: `${delay}ms`,
      animationDuration: withUnit(duration, 'ms'),
      '--size': withUnit(size, 'px'),
      '--drift': withUnit(drift, 'px'),
    }
  })
}

const withUnit = (amount: number | undefined, unit: string) =>
  amount === undefined ? undefined : `${amount}${unit}`
