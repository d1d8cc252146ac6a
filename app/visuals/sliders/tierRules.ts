export interface TierScale {
  min: number
  max: number
  step: number
  tiers: readonly string[]
}

const stepOf = ({ step }: TierScale) => step || 1
const rangeOf = ({ min, max }: TierScale) => max - min
const clamp = (value: number, { min, max }: TierScale) => Math.min(Math.max(value, min), max)

/** True up to twelve steps. The thumb is then animated between them. */
export const isDiscrete = (scale: TierScale) =>
  rangeOf(scale) > 0 && stepOf(scale) > 0 && rangeOf(scale) / stepOf(scale) <= 12

export const fractionOf = (value: number, scale: TierScale) =>
  rangeOf(scale) <= 0 ? 0 : (value - scale.min) / rangeOf(scale)

export const snapValue = (value: number, scale: TierScale) =>
  clamp(scale.min + stepOf(scale) * Math.round((value - scale.min) / stepOf(scale)), scale)

/** The name of the tier that a value lies in. */
export function tierLabel(committed: number, shown: number, scale: TierScale, topName: string) {
  const { tiers, min, max } = scale
  if (committed >= max) return tiers.at(-1) ?? topName
  if (tiers.length === Math.round(rangeOf(scale) / stepOf(scale)) + 1) {
    return tiers[Math.min(Math.max(Math.round((committed - min) / stepOf(scale)), 0), tiers.length - 1)] ?? ''
  }
  return tiers[Math.min(Math.floor(fractionOf(shown, scale) * tiers.length), tiers.length - 1)] ?? ''
}

/** What a tier's button chooses. */
export const tierValue = (index: number, { min, max, tiers }: TierScale) =>
  tiers.length > 1 ? min + Math.round(((max - min) * index) / (tiers.length - 1)) : max

/** The new value for a key, or null if the key isn't handled. */
export function valueForKey(key: string, committed: number, scale: TierScale, isRtl: boolean): number | null {
  if (!isDiscrete(scale)) return null
  const step = stepOf(scale)
  const forward = isRtl ? -step : step
  const moves: Record<string, number> = {
    ArrowRight: committed + forward,
    ArrowLeft: committed - forward,
    ArrowUp: committed + step,
    PageUp: committed + step,
    ArrowDown: committed - step,
    PageDown: committed - step,
    Home: scale.min,
    End: scale.max,
  }
  const next = moves[key]
  return next === undefined ? null : clamp(next, scale)
}
