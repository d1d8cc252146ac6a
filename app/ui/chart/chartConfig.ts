import type { Component, InjectionKey, Ref } from 'vue'
import { inject } from 'vue'

interface ChartSeries {
  label?: string
  icon?: Component
  /** One colour for both themes, or `theme` with one each. */
  color?: string
  theme?: { light?: string; dark?: string }
}

/** Label and colour of each data series. */
export type ChartConfig = Record<string, ChartSeries>

export interface ChartContext {
  id: string
  config: Readonly<Ref<ChartConfig>>
}

export const chartKey: InjectionKey<ChartContext> = Symbol('chart')

export function useChart(): ChartContext {
  const chart = inject(chartKey)
  if (!chart) throw new Error('useChart should be used within <ChartContainer>')
  return chart
}

const THEMES = [
  ['light', ''],
  ['dark', '.dark'],
] as const

/** CSS that defines `--color-<key>` for each series. */
export function chartStyleText(chartId: string, config: ChartConfig): string | undefined {
  const coloured = Object.entries(config).filter(([, series]) => series.color || series.theme)
  if (!coloured.length) return undefined
  return THEMES.map(([theme, prefix]) => {
    const declarations = coloured.flatMap(([key, series]) => {
      const color = series.theme?.[theme] ?? series.color
      return color ? [`  --color-${key}: ${color};`] : []
    })
    return `${prefix} [data-chart="${chartId}"] {\n${declarations.join('\n')}\n}`
  }).join('\n')
}
