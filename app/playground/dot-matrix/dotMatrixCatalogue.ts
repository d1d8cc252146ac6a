/*
 * Lists the dot matrix loaders as data: which component draws each one, which fixed props it
 * needs, and what it costs while it moves. The placements look entries up by title and copy their
 * component, props and kind, while `catalogueProps` joins an entry with the current knobs. Titles,
 * the prefix of `origin` and `kind` therefore steer other code and are more than labels. The
 * components are imported statically, so loading this list loads every design in it.
 */
import type { Component } from 'vue'
import DotMatrixCrtGlide from '@/ui/loaders/dot-matrix/designs/DotMatrixCrtGlide.vue'
import DotMatrixEchoRing from '@/ui/loaders/dot-matrix/designs/DotMatrixEchoRing.vue'
import DotMatrixFluxColumns from '@/ui/loaders/dot-matrix/designs/DotMatrixFluxColumns.vue'
import DotMatrixHeartPulse from '@/ui/loaders/dot-matrix/designs/DotMatrixHeartPulse.vue'
import DotMatrixInfinityRun from '@/ui/loaders/dot-matrix/designs/DotMatrixInfinityRun.vue'
import DotMatrixOriginWave from '@/ui/loaders/dot-matrix/designs/DotMatrixOriginWave.vue'
import DotMatrixPrismSweep from '@/ui/loaders/dot-matrix/designs/DotMatrixPrismSweep.vue'
import DotMatrixRadarArc from '@/ui/loaders/dot-matrix/designs/DotMatrixRadarArc.vue'
import DotMatrixCometTrail3 from '@/ui/loaders/dot-matrix/designs-3x3/DotMatrixCometTrail3.vue'
import DotMatrixCoreEcho3 from '@/ui/loaders/dot-matrix/designs-3x3/DotMatrixCoreEcho3.vue'
import DotMatrixDissolve3 from '@/ui/loaders/dot-matrix/designs-3x3/DotMatrixDissolve3.vue'
import DotMatrixDrift3 from '@/ui/loaders/dot-matrix/designs-3x3/DotMatrixDrift3.vue'
import DotMatrixDropRipple3 from '@/ui/loaders/dot-matrix/designs-3x3/DotMatrixDropRipple3.vue'
import DotMatrixSerpent3 from '@/ui/loaders/dot-matrix/designs-3x3/DotMatrixSerpent3.vue'
import DotMatrixWave3 from '@/ui/loaders/dot-matrix/designs-3x3/DotMatrixWave3.vue'
import DotMatrixArcBeacon from './designs/DotMatrixArcBeacon.vue'
import DotMatrixBlockDrop from './designs/DotMatrixBlockDrop.vue'
import DotMatrixCoreSpiral from './designs/DotMatrixCoreSpiral.vue'
import DotMatrixEchoRings3 from './designs/DotMatrixEchoRings3.vue'
import DotMatrixFrameChase3 from './designs/DotMatrixFrameChase3.vue'
import DotMatrixGlyphPulse from './designs/DotMatrixGlyphPulse.vue'
import DotMatrixGlyphSpin3 from './designs/DotMatrixGlyphSpin3.vue'
import DotMatrixHaloDrift from './designs/DotMatrixHaloDrift.vue'
import DotMatrixHelixGlow from './designs/DotMatrixHelixGlow.vue'
import DotMatrixLunarBreathe from './designs/DotMatrixLunarBreathe.vue'
import DotMatrixMobiusRun from './designs/DotMatrixMobiusRun.vue'
import DotMatrixNeonDrift from './designs/DotMatrixNeonDrift.vue'
import DotMatrixPhaseOrb from './designs/DotMatrixPhaseOrb.vue'
import DotMatrixPulseLadder from './designs/DotMatrixPulseLadder.vue'
import DotMatrixSmileySpin from './designs/DotMatrixSmileySpin.vue'
import DotMatrixSoundBars from './designs/DotMatrixSoundBars.vue'
import DotMatrixSquareSpiral3 from './designs/DotMatrixSquareSpiral3.vue'
import DotMatrixStrobeStack from './designs/DotMatrixStrobeStack.vue'
import DotMatrixTriOrbit from './designs/DotMatrixTriOrbit.vue'
import DotMatrixTwinOrbit from './designs/DotMatrixTwinOrbit.vue'

/** `css`: no script while it moves; `stepped`: a few times a second; `raf`: on every frame. */
export type LoaderKind = 'css' | 'stepped' | 'raf'

/**
 * One loader in one configuration, not one component: several entries may share a component and
 * differ only in `extraProps`, as the four drifts do. The origin is read by code as well: a value
 * that starts with `small-` makes `catalogueProps` add the cell padding of the chosen size step.
 */
export interface CatalogueEntry {
  /**
   * A separate handle from the title: the placements don't search by it, so changing an id leaves
   * them alone.
   */
  id: string
  /**
   * The lookup key of `candidate` in the placements, matched exactly and with case. Renaming a
   * title here without renaming it there makes that module throw while it loads, and of two equal
   * titles only the first could be found.
   */
  title: string
  /** The design's family and number. */
  origin: string
  /**
   * Declared by hand and not measured, so it has to be changed along with the way a component
   * animates. A placement takes it over as its tier, except that `css` becomes no tier at all.
   */
  kind: LoaderKind
  /**
   * The component itself and not its name, so it can be rendered directly without being registered
   * first.
   */
  component: Component
  /**
   * Props that make this entry what it is, such as a direction or a glyph. In `catalogueProps`
   * they are spread after the size, speed and looks, so they win over a knob of the same name; in
   * a placement the sizing is spread after them and wins instead.
   */
  extraProps?: Record<string, unknown>
  /** A 3 × 3 loader from outside the family of small ones. */
  grid3?: true
}

/**
 * Nine numbers, with ones at indexes 2, 4 and 6, which `check-spin` hands to its component as the
 * `glyph` prop. Both glyph entries use the same component, so this array is all that sets their
 * drawings apart.
 */
const CHECK = [0, 0, 1, 0, 1, 0, 1, 0, 0]
/**
 * The counterpart for `arrow-spin`, with ones at indexes 1, 4, 5 and 7. A further glyph needs only
 * another such array and an entry, not a new component.
 */
const ARROW = [0, 1, 0, 0, 1, 1, 0, 1, 0]

/**
 * Grouped by cost: first the `css` entries, then the `stepped` ones, then those on `raf`. A new
 * entry belongs in the group of its kind to keep that order. `dissolve` is the one entry with
 * `grid3`, because its origin lacks the `small-` prefix and it would otherwise miss the cell
 * padding. At size step `md`, both it and `serpent` get a padding of 7, while `neon-drift` gets
 * none.
 */
export const DOT_MATRIX_CATALOGUE: CatalogueEntry[] = [
  { id: 'neon-drift', title: 'Neon Drift', origin: 'square-1', kind: 'css', component: DotMatrixNeonDrift },
  {
    id: 'core-spiral',
    title: 'Core Spiral',
    origin: 'square-2',
    kind: 'css',
    component: DotMatrixCoreSpiral,
  },
  { id: 'twin-orbit', title: 'Twin Orbit', origin: 'square-3', kind: 'css', component: DotMatrixTwinOrbit },
  {
    id: 'prism-sweep',
    title: 'Prism Sweep',
    origin: 'square-4',
    kind: 'css',
    component: DotMatrixPrismSweep,
  },
  {
    id: 'flux-columns',
    title: 'Flux Columns',
    origin: 'square-5',
    kind: 'css',
    component: DotMatrixFluxColumns,
  },
  {
    id: 'glyph-pulse',
    title: 'Glyph Pulse',
    origin: 'square-6',
    kind: 'css',
    component: DotMatrixGlyphPulse,
  },
  { id: 'echo-ring', title: 'Echo Ring', origin: 'square-7', kind: 'css', component: DotMatrixEchoRing },
  {
    id: 'origin-wave',
    title: 'Origin Wave',
    origin: 'square-8',
    kind: 'css',
    component: DotMatrixOriginWave,
  },
  { id: 'tri-orbit', title: 'Tri Orbit', origin: 'circular-1', kind: 'css', component: DotMatrixTriOrbit },
  {
    id: 'square-spiral',
    title: 'Square Spiral',
    origin: 'small-1',
    kind: 'css',
    component: DotMatrixSquareSpiral3,
  },
  {
    id: 'drift-tr',
    title: 'Drift TR',
    origin: 'small-2',
    kind: 'css',
    component: DotMatrixDrift3,
    extraProps: { direction: 'tr-bl' },
  },
  {
    id: 'drift-tl',
    title: 'Drift TL',
    origin: 'small-3',
    kind: 'css',
    component: DotMatrixDrift3,
    extraProps: { direction: 'tl-br' },
  },
  {
    id: 'drift-br',
    title: 'Drift BR',
    origin: 'small-4',
    kind: 'css',
    component: DotMatrixDrift3,
    extraProps: { direction: 'br-tl' },
  },
  {
    id: 'drift-bl',
    title: 'Drift BL',
    origin: 'small-5',
    kind: 'css',
    component: DotMatrixDrift3,
    extraProps: { direction: 'bl-tr' },
  },
  { id: 'core-echo', title: 'Core Echo', origin: 'small-6', kind: 'css', component: DotMatrixCoreEcho3 },
  {
    id: 'column-flux',
    title: 'Column Flux',
    origin: 'small-7',
    kind: 'css',
    component: DotMatrixWave3,
    extraProps: { direction: 'col' },
  },
  {
    id: 'row-sweep',
    title: 'Row Sweep',
    origin: 'small-8',
    kind: 'css',
    component: DotMatrixWave3,
    extraProps: { direction: 'row' },
  },
  {
    id: 'right-surge',
    title: 'Right Surge',
    origin: 'small-9',
    kind: 'css',
    component: DotMatrixWave3,
    extraProps: { direction: 'col-reverse' },
  },
  { id: 'serpent', title: 'Serpent', origin: 'small-10', kind: 'css', component: DotMatrixSerpent3 },
  {
    id: 'frame-chase',
    title: 'Frame Chase',
    origin: 'small-11',
    kind: 'css',
    component: DotMatrixFrameChase3,
  },
  {
    id: 'drop-ripple',
    title: 'Drop Ripple',
    origin: 'small-12',
    kind: 'css',
    component: DotMatrixDropRipple3,
  },
  { id: 'echo-rings', title: 'Echo Rings', origin: 'small-13', kind: 'css', component: DotMatrixEchoRings3 },
  {
    id: 'dissolve',
    title: 'Dissolve',
    origin: 'ombrix',
    kind: 'css',
    component: DotMatrixDissolve3,
    grid3: true,
  },
  {
    id: 'pulse-ladder',
    title: 'Pulse Ladder',
    origin: 'square-9',
    kind: 'stepped',
    component: DotMatrixPulseLadder,
  },
  {
    id: 'block-drop',
    title: 'Block Drop',
    origin: 'square-10',
    kind: 'stepped',
    component: DotMatrixBlockDrop,
  },
  {
    id: 'strobe-stack',
    title: 'Strobe Stack',
    origin: 'square-11',
    kind: 'stepped',
    component: DotMatrixStrobeStack,
  },
  { id: 'crt-glide', title: 'CRT Glide', origin: 'square-12', kind: 'stepped', component: DotMatrixCrtGlide },
  {
    id: 'infinity-run',
    title: 'Infinity Run',
    origin: 'square-13',
    kind: 'stepped',
    component: DotMatrixInfinityRun,
  },
  {
    id: 'mobius-run',
    title: 'Mobius Run',
    origin: 'square-14',
    kind: 'stepped',
    component: DotMatrixMobiusRun,
  },
  {
    id: 'arc-beacon',
    title: 'Arc Beacon',
    origin: 'circular-2',
    kind: 'stepped',
    component: DotMatrixArcBeacon,
  },
  {
    id: 'comet-trail',
    title: 'Comet Trail',
    origin: 'small-14',
    kind: 'stepped',
    component: DotMatrixCometTrail3,
  },
  { id: 'halo-drift', title: 'Halo Drift', origin: 'circular-3', kind: 'raf', component: DotMatrixHaloDrift },
  { id: 'radar-arc', title: 'Radar Arc', origin: 'circular-4', kind: 'raf', component: DotMatrixRadarArc },
  { id: 'phase-orb', title: 'Phase Orb', origin: 'circular-5', kind: 'raf', component: DotMatrixPhaseOrb },
  {
    id: 'heart-pulse',
    title: 'Heart Pulse',
    origin: 'circular-6',
    kind: 'raf',
    component: DotMatrixHeartPulse,
  },
  {
    id: 'lunar-breathe',
    title: 'Lunar Breathe',
    origin: 'circular-7',
    kind: 'raf',
    component: DotMatrixLunarBreathe,
  },
  { id: 'sound-bars', title: 'Sound Bars', origin: 'square-15', kind: 'raf', component: DotMatrixSoundBars },
  { id: 'helix-glow', title: 'Helix Glow', origin: 'square-16', kind: 'raf', component: DotMatrixHelixGlow },
  {
    id: 'smiley-spin',
    title: 'Smiley Spin',
    origin: 'small-15',
    kind: 'raf',
    component: DotMatrixSmileySpin,
  },
  {
    id: 'check-spin',
    title: 'Check Spin',
    origin: 'small-16',
    kind: 'raf',
    component: DotMatrixGlyphSpin3,
    extraProps: { glyph: CHECK },
  },
  {
    id: 'arrow-spin',
    title: 'Arrow Spin',
    origin: 'small-17',
    kind: 'raf',
    component: DotMatrixGlyphSpin3,
    extraProps: { glyph: ARROW },
  },
]
