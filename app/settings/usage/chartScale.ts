const Y_STEPS = 3
const ROUND_STEPS = [1, 2, 3, 4, 5, 6, 8, 10]

/** Adds 20 % headroom and rounds to a scale with up to three round steps. */
export function chartMaximum(values: number[]) {
  const step = (Math.max(0, ...values) * 6) / 5 / Y_STEPS
  if (!step) return 100
  const unit = 10 ** Math.max(0, Math.floor(Math.log10(step)))
  return Y_STEPS * unit * ROUND_STEPS.find((round) => round * unit >= step)!
}

export const valueTicks = (maximum: number) => spread(maximum, Y_STEPS)

/** The indexes of the days that get a label: today, and back in equal steps. */
export function dayTicks(dayCount: number, tickCount: number) {
  const step = Math.floor((dayCount - 1) / (tickCount - 1))
  return Array.from({ length: tickCount }, (_, tick) => dayCount - 1 - tick * step).reverse()
}

export function formatValueTick(value: number, locale: string) {
  if (value < 1000) return value.toLocaleString(locale, { maximumFractionDigits: 0 })
  return `${(value / 1000).toLocaleString(locale, { minimumFractionDigits: 1, maximumFractionDigits: 1 })}k`
}

function spread(last: number, steps: number) {
  return [...new Set(Array.from({ length: steps + 1 }, (_, step) => Math.round((last * step) / steps)))]
}
