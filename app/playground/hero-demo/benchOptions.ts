/*
 * Supplies the hero demo bench with its window widths and a factory that makes a fresh reactive
 * set of options at each call.
 */
import { reactive } from 'vue'

export const WIDTHS = {
  phone: { name: 'Phone', px: 390, lockHeight: 'base' },
  column: { name: 'Hero column', px: 476, lockHeight: 'lg' },
  wide: { name: 'Wide desktop', px: 564, lockHeight: 'xl' },
} as const

export interface BenchOptions {
  width: keyof typeof WIDTHS
  isStill: boolean
  asList: boolean
  isFramed: boolean
}

export const createBenchOptions = () =>
  reactive<BenchOptions>({ width: 'column', isStill: true, asList: true, isFramed: true })
