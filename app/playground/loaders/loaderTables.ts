import type { Component } from 'vue'

export interface LoaderFamily {
  id: string
  label: string
  blurb: string
}

export interface LoaderVariant {
  id: string
  /** A family's id. */
  category: string
  label: string
  component: Component
  /** The shipped loader, or the use, that it would take over. */
  successor: string
  feel: string
}

export const LOADER_SPEEDS = [0.75, 1, 1.5].map((value) => ({ value, label: `${value}×` }))

export const LOADER_COLORS = [
  { value: 'text-accent-text', label: 'Primary' },
  { value: 'text-ink', label: 'Foreground' },
  { value: 'text-ink-3', label: 'Muted' },
]
