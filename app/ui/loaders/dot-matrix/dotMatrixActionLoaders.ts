import type { Component } from 'vue'
import DotMatrixCrtGlide from './designs/DotMatrixCrtGlide.vue'
import DotMatrixEchoRing from './designs/DotMatrixEchoRing.vue'
import DotMatrixFluxColumns from './designs/DotMatrixFluxColumns.vue'
import DotMatrixCometTrail3 from './designs-3x3/DotMatrixCometTrail3.vue'
import DotMatrixCoreEcho3 from './designs-3x3/DotMatrixCoreEcho3.vue'
import DotMatrixDissolve3 from './designs-3x3/DotMatrixDissolve3.vue'
import DotMatrixDrift3 from './designs-3x3/DotMatrixDrift3.vue'
import DotMatrixSerpent3 from './designs-3x3/DotMatrixSerpent3.vue'
import DotMatrixWave3 from './designs-3x3/DotMatrixWave3.vue'

export type DotMatrixActionKind =
  'save' | 'delete' | 'send' | 'search' | 'upload' | 'download' | 'sync' | 'generate' | 'organize'

interface ActionLoader {
  component: Component
  props: { size?: number; dotSize: number; cellPadding?: number; direction?: string }
  /** The loader's name. */
  loader: string
  why: string
}

const compact3 = { dotSize: 2.5, cellPadding: 2 }
const compact5 = { size: 16, dotSize: 2.5 }

/** The loader for each kind of action. */
export const DOT_MATRIX_ACTION_LOADERS: Record<DotMatrixActionKind, ActionLoader> = {
  save: {
    component: DotMatrixCometTrail3,
    props: compact3,
    loader: 'Comet Trail',
    why: 'Work in motion: the default for buttons and menu actions.',
  },
  delete: {
    component: DotMatrixDissolve3,
    props: compact3,
    loader: 'Dissolve',
    why: 'Something comes apart, in the destructive colour of its control.',
  },
  send: {
    component: DotMatrixDrift3,
    props: { ...compact3, direction: 'tr-bl' },
    loader: 'Drift TR',
    why: 'A message leaves.',
  },
  search: {
    component: DotMatrixWave3,
    props: { ...compact3, direction: 'row' },
    loader: 'Row Sweep',
    why: 'Looking through things, line by line.',
  },
  upload: {
    component: DotMatrixFluxColumns,
    props: compact5,
    loader: 'Flux Columns',
    why: 'Bytes leave the device.',
  },
  download: {
    component: DotMatrixCrtGlide,
    props: compact5,
    loader: 'CRT Glide',
    why: 'Bytes arrive.',
  },
  sync: {
    component: DotMatrixEchoRing,
    props: compact5,
    loader: 'Echo Ring',
    why: 'Reaching the server and hearing back.',
  },
  generate: {
    component: DotMatrixCoreEcho3,
    props: compact3,
    loader: 'Core Echo',
    why: 'The assistant works: a relative of the thinking indicator.',
  },
  organize: {
    component: DotMatrixSerpent3,
    props: compact3,
    loader: 'Serpent',
    why: 'Things move from one place to another.',
  },
}
