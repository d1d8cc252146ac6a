export interface OpacityLevels {
  base?: number
  mid?: number
  peak?: number
}

export function clampUnit(value: number): number {
  return Math.min(1, Math.max(0, value))
}

/** Maps an opacity through the loader's levels. */
export function opacityCurve({ base, mid, peak }: OpacityLevels): (opacity: number) => number {
  const levels = [base, mid, peak].map((level) =>
    level !== undefined && Number.isFinite(level) ? clampUnit(level) : undefined,
  )
  const isBent = levels.some((level) => level !== undefined)
  const points = [
    [0, 0],
    [0.08, levels[0] ?? 0.08],
    [0.34, levels[1] ?? 0.34],
    [0.94, levels[2] ?? 0.94],
    [1, 1],
  ] as const

  return (opacity) => {
    if (!Number.isFinite(opacity)) return opacity
    const wanted = clampUnit(opacity)
    if (!isBent) return wanted
    const next = Math.max(
      1,
      points.findIndex(([from]) => wanted <= from),
    )
    const [fromX, fromY] = points[next - 1]!
    const [toX, toY] = points[next]!
    return clampUnit(fromY + ((wanted - fromX) / (toX - fromX)) * (toY - fromY))
  }
}

export function glowLevel(opacity: number): number {
  return clampUnit((opacity - 0.6) / 0.4)
}

/** From a faint dot at 0 to a bright one at 1. */
export function opacityRamp(position: number): number {
  const at = clampUnit(position)
  return at <= 0.5 ? 0.06 + (at / 0.5) * 0.32 : 0.38 + ((at - 0.5) / 0.5) * 0.5
}
