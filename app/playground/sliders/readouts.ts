/** The name at the maximum, and the others by the progress at which they begin, highest first. */
export interface Stages {
  atMax: string
  from: [progress: number, name: string][]
}

// biome-ignore format: one design a line
export const STAGES = {
  comet: { atMax: 'Interstellar', from: [[0.7, 'Escape velocity'], [0.35, 'In orbit'], [0, 'On the pad']] },
  bloom: { atMax: 'In bloom', from: [[0.75, 'Budding'], [0.45, 'Flourishing'], [0.2, 'Sprouting'], [0, 'Seedling']] },
  frost: { atMax: 'Absolute zero', from: [[0.75, 'Arctic'], [0.5, 'Freezing'], [0.25, 'Chilly'], [0, 'Cool']] },
  nova: { atMax: 'Supernova', from: [[0.75, 'Flaring'], [0.5, 'Radiant'], [0.25, 'Kindling'], [0, 'Dormant']] },
  eclipse: { atMax: 'Totality', from: [[0.75, 'Deep partial'], [0.5, 'Half shadow'], [0.2, 'First contact'], [0, 'Full daylight']] },
  prism: { atMax: 'Full spectrum', from: [[0.75, 'Radiant'], [0.5, 'Lustrous'], [0.25, 'Sheen'], [0, 'Matte']] },
} satisfies Record<string, Stages>

export const VOLT_CELL_COUNT = 24

export interface SliderState {
  /** Not clamped: a value outside the bounds gives less than 0 or more than 1. */
  progress: number
  atMax: boolean
}

export const sliderState = (value: number, min: number, max: number): SliderState => ({
  progress: max > min ? (value - min) / (max - min) : 0,
  atMax: value >= max,
})

export function stageName(stages: Stages, { progress, atMax }: SliderState): string {
  if (atMax) return stages.atMax
  const [, name] = stages.from.find(([start]) => progress >= start) ?? stages.from.at(-1)!
  return name
}

export const voltReadout = (value: number, atMax: boolean) =>
  atMax ? 'OVR' : String(Math.round(value)).padStart(3, '0')

/** A cell lights once the progress passes its middle. */
export const isVoltCellLit = (cell: number, progress: number) => VOLT_CELL_COUNT * progress >= cell + 0.5

export const heartRate = (progress: number) => Math.round(40 + 160 * progress)

export const temperature = (progress: number) => Math.round(20 - 293 * progress)
