/*
 * Describes the reveal animation as a preset pair plus optional overrides, and turns the overrides
 * into CSS custom properties. The presets themselves are only names here; `revealVariables`
 * ignores them and handles the durations and easings.
 */
import { TRANSCRIPT_REVEAL_DEFAULTS } from '@/content/markdown/markdownProfile'

export interface RevealSettings {
  slice: string
  enter: string
  /** A duration of 0 and the easing `auto` leave the preset's own. */
  sliceMs: number
  sliceEase: string
  enterMs: number
  enterEase: string
}

/**
 * The zeros and `auto` make `revealVariables` return an empty object, so the shipped look sets no
 * custom property at all.
 */
export const SHIPPED_REVEAL: RevealSettings = {
  ...TRANSCRIPT_REVEAL_DEFAULTS,
  sliceMs: 0,
  sliceEase: 'auto',
  enterMs: 0,
  enterEase: 'auto',
}

export const SLICE_PRESETS = ['soft', 'none', 'ghost', 'trail', 'ink', 'haze']
export const ENTER_PRESETS = ['rise', 'none', 'fade', 'lift', 'blur', 'wipe', 'sweep']

export const REVEAL_EASINGS = [
  { value: 'auto', label: 'preset' },
  { value: 'linear', label: 'linear' },
  { value: 'ease-out', label: 'ease-out' },
  { value: 'cubic-bezier(0.22, 0.61, 0.36, 1)', label: 'soft' },
  { value: 'cubic-bezier(0.2, 0.9, 0.3, 1)', label: 'snappy' },
  { value: 'cubic-bezier(0.4, 0, 0.2, 1)', label: 'gentle' },
  { value: 'cubic-bezier(0.34, 1.56, 0.64, 1)', label: 'overshoot' },
]

/**
 * A variable is left out rather than set to a neutral value, so that whatever the styles define
 * stays in force. For example, `enterMs` 200 with everything else untouched yields only
 * `--chat-enter-duration: 200ms`.
 */
export function revealVariables({ enterMs, enterEase, sliceMs, sliceEase }: RevealSettings) {
  const variables: Record<string, string> = {}
  if (enterMs > 0) variables['--chat-enter-duration'] = `${enterMs}ms`
  if (enterEase !== 'auto') variables['--chat-enter-ease'] = enterEase
  if (sliceMs > 0) variables['--chat-slice-duration'] = `${sliceMs}ms`
  if (sliceEase !== 'auto') variables['--chat-slice-ease'] = sliceEase
  return variables
}
