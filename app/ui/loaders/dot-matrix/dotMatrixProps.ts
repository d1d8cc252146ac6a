import type { ExtractPropTypes, PropType } from 'vue'
import type { DotMatrixPattern } from './dotMatrixGrid'

export const DOT_MATRIX_COLOR_PRESETS = {
  'solid-theme': { fill: 'var(--accent)', glow: 'var(--accent)' },
  'solid-mint': { fill: '#34d399', glow: '#34d399' },
  'grad-sunset': { fill: 'linear-gradient(135deg, #ff5f6d 0%, #ffc371 52%, #ffe29a 100%)', glow: '#ff8b73' },
  'grad-ocean': { fill: 'linear-gradient(140deg, #00c6ff 0%, #0072ff 48%, #4facfe 100%)', glow: '#2f8fff' },
  'grad-neon': { fill: 'linear-gradient(145deg, #b4ff39 0%, #39ffb6 46%, #00d4ff 100%)', glow: '#59ffc8' },
  'grad-aurora': { fill: 'linear-gradient(145deg, #ff3cac 0%, #784ba0 45%, #2b86c5 100%)', glow: '#9c64bf' },
  'grad-fire': { fill: 'linear-gradient(145deg, #ff512f 0%, #dd2476 45%, #ffb347 100%)', glow: '#f96a5f' },
  'grad-prism': { fill: 'linear-gradient(145deg, #12c2e9 0%, #c471ed 45%, #f64f59 100%)', glow: '#9e7de8' },
}

export type DotMatrixColorPreset = keyof typeof DOT_MATRIX_COLOR_PRESETS
export type DotMatrixShape = 'circle' | 'square' | 'diamond' | 'hearts'

/** Props of every loader. `size`, `dotSize` and `speed` have their own defaults. */
export const dotMatrixProps = {
  size: { type: Number, default: 24 },
  dotSize: { type: Number, default: 3 },
  color: { type: String, default: 'currentColor' },
  colorPreset: String as PropType<DotMatrixColorPreset>,
  speed: { type: Number, default: 1 },
  ariaLabel: String,
  pattern: String as PropType<DotMatrixPattern>,
  /** Dims the dots that aren't animated. */
  muted: Boolean,
  /** Bright dots glow. */
  bloom: Boolean,
  /** Every dot glows, from 0 to 1. */
  halo: { type: Number, default: 0 },
  animated: Boolean,
  hoverAnimated: Boolean,
  dotClass: String,
  dotShape: { type: String as PropType<DotMatrixShape>, default: 'circle' },
  opacityBase: Number,
  opacityMid: Number,
  opacityPeak: Number,
  /** A fixed gap between the dots; overrides `size`. */
  cellPadding: Number,
  /** Scales the figure into a square of this side. */
  boxSize: Number,
  minSize: Number,
}

/** The dots' colour if they are plain, else undefined. */
export function plainFill({ bloom, halo, dotShape, colorPreset }: ExtractPropTypes<typeof dotMatrixProps>) {
  const fill = (colorPreset && DOT_MATRIX_COLOR_PRESETS[colorPreset]?.fill) || 'currentColor'
  return bloom || halo > 0 || dotShape === 'hearts' || fill.includes('gradient') ? undefined : fill
}
