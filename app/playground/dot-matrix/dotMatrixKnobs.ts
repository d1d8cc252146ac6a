/*
 * Turns the knob settings into component props, for catalogue entries and for placements. Both
 * paths share `looks`, but only the catalogue takes its size from the knobs. The order of the
 * spreads decides which side wins.
 */
import DotMatrixHalo from '@/ui/loaders/dot-matrix/designs/DotMatrixHalo.vue'
import type { CatalogueEntry } from './dotMatrixCatalogue'
import type { Placement } from './dotMatrixPlacements'

export interface DotMatrixKnobs {
  sizeStep: keyof typeof DOT_MATRIX_SIZE_STEPS
  speed: number
  colorPreset: string
  dotShape: string
  pattern: string
  bloom: boolean
  halo: number
  muted: boolean
  hoverOnly: boolean
}

export const DOT_MATRIX_SIZE_STEPS = {
  sm: { size: 24, dotSize: 3, cellPadding3: 4 },
  md: { size: 36, dotSize: 5, cellPadding3: 7 },
  lg: { size: 56, dotSize: 7, cellPadding3: 11 },
}

export const DEFAULT_KNOBS: DotMatrixKnobs = {
  sizeStep: 'md',
  speed: 1,
  colorPreset: 'none',
  dotShape: 'circle',
  pattern: 'full',
  bloom: false,
  halo: 0,
  muted: false,
  hoverOnly: false,
}

/**
 * With the defaults, Row Sweep gets size 36, dot size 5 and padding 7, plus its own direction;
 * Echo Ring gets no padding.
 */
export function catalogueProps({ extraProps, grid3, origin }: CatalogueEntry, knobs: DotMatrixKnobs) {
  const { size, dotSize, cellPadding3 } = DOT_MATRIX_SIZE_STEPS[knobs.sizeStep]
  return {
    size,
    dotSize,
    speed: knobs.speed,
    ...looks(knobs),
    ...extraProps,
    ...((grid3 || origin.startsWith('small-')) && { cellPadding: cellPadding3 }),
  }
}

/** At speed 1 a candidate keeps its own pace, and its size always stays that of the real place. */
export function placementProps({ component, props }: Placement, knobs: DotMatrixKnobs) {
  const speed = knobs.speed !== 1 && { speed: knobs.speed }
  // The halo takes none of the shared looks, only whether it moves, its speed and its own props.
  if (component === DotMatrixHalo) return { animated: !knobs.hoverOnly, ...speed, ...props }
  return { ...looks(knobs), ...speed, ...props }
}

function looks({ colorPreset, dotShape, pattern, bloom, halo, muted, hoverOnly }: DotMatrixKnobs) {
  // The preset `none` is left out altogether, so no `colorPreset` prop is passed. The two
  // animation flags are opposites: exactly one is true.
  return {
    ...(colorPreset !== 'none' && { colorPreset }),
    dotShape,
    pattern,
    bloom,
    halo,
    muted,
    animated: !hoverOnly,
    hoverAnimated: hoverOnly,
  }
}
