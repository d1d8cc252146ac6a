/*
 * Sets, for each place in the application that shows a loader, the earlier indicator beside a row
 * of dot matrix candidates. The candidates are kept by slot key in one object, while a separate
 * ordered list holds each slot's title, note and earlier indicator; `slotTiles` joins the two by
 * key. Small builders make every tile the same shape, and `candidate` fills it from the catalogue,
 * so a design's component and fixed props are stated only there. Everything is built while the
 * module loads.
 */
import type { Component } from 'vue'
import BaseButtonLoader from '@/ui/button/BaseButtonLoader.vue'
import DotMatrixHalo from '@/ui/loaders/dot-matrix/designs/DotMatrixHalo.vue'
import Spinner from '@/ui/loaders/Spinner.vue'
import BaseSpinner from './BaseSpinner.vue'
import ChatMessagesThinkingIndicator from './ChatMessagesThinkingIndicator.vue'
import { DOT_MATRIX_CATALOGUE, type LoaderKind } from './dotMatrixCatalogue'

/**
 * One tile of the comparison. The earlier indicators, the catalogue designs and the rings all take
 * this shape, so they can stand in one list.
 */
export interface Placement {
  label: string
  component: Component
  /**
   * Holds the tile's own props only; the knobs are added later by `placementProps`, which spreads
   * these last so that the size of the place stays.
   */
  props: Record<string, unknown>
  /** What it costs; absent for loaders without script. */
  tier?: Exclude<LoaderKind, 'css'>
  /**
   * Each slot marks exactly one candidate with it, but the type doesn't enforce that.
   */
  recommended?: boolean
}

export interface PlacementSlot {
  /**
   * Taken from the keys of the candidates object, so a slot that names a missing set doesn't
   * compile. The reverse isn't checked: a set without a slot compiles and is simply not listed.
   */
  key: keyof typeof DOT_MATRIX_PLACEMENTS
  title: string
  note: string
  before: Placement
}

/**
 * Shared sizings by room. Those ending in 5 give a total size and a dot size, and are used for
 * designs whose origin is not `small-`.
 */
const small5 = { size: 16, dotSize: 2.5 }
/**
 * The sizings ending in 3 go to the `small-` designs and give a dot size and a cell padding, with
 * no total size. Square Spiral has its own values instead, with a padding tighter by 0.5.
 */
const compact3 = { dotSize: 2.5, cellPadding: 2 }
const roomy3 = { dotSize: 3.5, cellPadding: 2.5 }
const footer5 = { size: 20, dotSize: 3 }
const large5 = { size: 48, dotSize: 6.5 }

/**
 * `satisfies` checks every list and still keeps the exact keys, which `PlacementSlot` needs; a
 * plain `Record<string, Placement[]>` annotation would widen them to any string. The sizing
 * constants must stand above this object because it reads them at once. The builders may stand
 * below it only because function declarations are hoisted; as `const` arrows they would throw
 * here.
 */
export const DOT_MATRIX_PLACEMENTS = {
  pageBoot: [
    candidate('Origin Wave', large5),
    candidate('Echo Ring', large5),
    candidate('Twin Orbit', large5),
    candidate('Tri Orbit', large5),
    candidate('Radar Arc', large5, true),
    candidate('Infinity Run', large5),
    candidate('Mobius Run', large5),
    candidate('Lunar Breathe', large5),
  ],
  thinking: [
    candidate('Core Echo', roomy3, true),
    candidate('Drop Ripple', roomy3),
    candidate('Echo Rings', roomy3),
    candidate('Square Spiral', { dotSize: 3.5, cellPadding: 2 }),
    candidate('Lunar Breathe', small5),
    candidate('Heart Pulse', small5),
    candidate('Phase Orb', small5),
    candidate('Comet Trail', roomy3),
  ],
  activityRail: [
    candidate('Serpent', compact3, true),
    candidate('Frame Chase', compact3),
    candidate('Row Sweep', compact3),
    candidate('Drift TR', compact3),
    candidate('Drop Ripple', compact3),
    candidate('CRT Glide', small5),
    candidate('Comet Trail', compact3),
    candidate('Pulse Ladder', small5),
  ],
  buttonBusy: [
    candidate('Column Flux', compact3, true),
    candidate('Core Echo', compact3),
    candidate('Drift TR', compact3),
    candidate('Square Spiral', { dotSize: 2.5, cellPadding: 1.5 }),
    candidate('Echo Rings', compact3),
    candidate('Serpent', compact3),
    candidate('Block Drop', small5),
    candidate('Comet Trail', compact3),
  ],
  sidebarRow: [
    candidate('Square Spiral', { dotSize: 3.5, cellPadding: 2 }, true),
    candidate('Frame Chase', roomy3),
    candidate('Echo Rings', roomy3),
    candidate('Drift BL', roomy3),
    candidate('Core Echo', roomy3),
    candidate('Serpent', roomy3),
    candidate('Drop Ripple', roomy3),
    candidate('Comet Trail', roomy3),
  ],
  composerSend: [
    candidate('Core Spiral', small5, true),
    candidate('Neon Drift', small5),
    candidate('Prism Sweep', small5),
    candidate('Flux Columns', small5),
    candidate('Twin Orbit', small5),
    candidate('Glyph Pulse', small5),
    candidate('Infinity Run', small5),
    candidate('Mobius Run', small5),
  ],
  attachments: [
    candidate('Flux Columns', small5),
    candidate('Glyph Pulse', small5),
    candidate('Neon Drift', small5),
    candidate('Column Flux', compact3),
    candidate('Block Drop', small5, true),
    candidate('Pulse Ladder', small5),
    candidate('Strobe Stack', small5),
    candidate('CRT Glide', small5),
  ],
  search: [
    candidate('Row Sweep', compact3),
    candidate('Prism Sweep', small5),
    candidate('Serpent', compact3),
    candidate('Echo Ring', small5),
    candidate('Radar Arc', small5, true),
    candidate('CRT Glide', small5),
    candidate('Halo Drift', small5),
    candidate('Arc Beacon', small5),
  ],
  loadMore: [
    candidate('Origin Wave', footer5),
    candidate('Drop Ripple', roomy3, true),
    candidate('Echo Rings', roomy3),
    candidate('Row Sweep', roomy3),
    candidate('Serpent', roomy3),
    candidate('Pulse Ladder', footer5),
    candidate('Block Drop', footer5),
    candidate('CRT Glide', footer5),
  ],
  retry: [
    candidate('Echo Ring', footer5, true),
    candidate('Twin Orbit', footer5),
    candidate('Tri Orbit', footer5),
    candidate('Origin Wave', footer5),
    candidate('Arc Beacon', footer5),
    candidate('Halo Drift', footer5),
    candidate('Heart Pulse', footer5),
    candidate('Radar Arc', footer5),
  ],
  toast: [
    candidate('Core Echo', compact3),
    candidate('Drift TR', compact3),
    candidate('Echo Rings', compact3),
    candidate('Smiley Spin', compact3),
    candidate('Check Spin', compact3, true),
    candidate('Arrow Spin', compact3),
    candidate('Heart Pulse', small5),
    candidate('Comet Trail', compact3),
  ],
  connection: [
    ring('Comet', { dotSize: 4, heads: 1, rest: 0.25, track: true }, true),
    ring('Twin comet', { dotSize: 4, heads: 2, rest: 0.22, track: true }),
    ring('Tri comet', { dotSize: 3.5, heads: 3, rest: 0.2, track: true }),
    ring('Fine ring', { dotSize: 3, count: 16, heads: 1, rest: 0.3 }),
    ring('Chunky ring', { dotSize: 5, count: 8, heads: 1, rest: 0.25 }),
    ring('Soft comet', { dotSize: 4, heads: 1, rest: 0.4, speed: 0.8, track: true }),
    ring('High contrast', { dotSize: 4.5, heads: 2, rest: 0.1 }),
    ring('Twinkle', { dotSize: 4, mode: 'pulse', rest: 0.25, track: true }),
  ],
} satisfies Record<string, Placement[]>

/**
 * The order of this array is the order of the slots, not that of the object above, where `toast`
 * comes before `connection`. The numbers in the titles are typed by hand, so moving or inserting a
 * slot means renumbering the ones after it.
 */
export const PLACEMENT_SLOTS: PlacementSlot[] = [
  {
    key: 'pageBoot',
    title: '1 · Page & view boot',
    note: 'An arc or resize spinner at 2 to 4 rem stood on invitations, the sign-in hand-off, council and research, the Brain, the settings gate and passkeys.',
    before: before(BaseSpinner, { variant: 'arc', style: 'font-size: 2.25rem' }),
  },
  {
    key: 'thinking',
    title: '2 · Assistant thinking (transcript)',
    note: 'The breathing orb with shimmer text stood in the thinking indicator and the activity rail. The most watched loader of all, so it has to cost nothing.',
    before: before(ChatMessagesThinkingIndicator),
  },
  {
    key: 'activityRail',
    title: '3 · Activity rail — tool / research / council working rows',
    note: 'A spinner at 0.875 rem turned in activity rows and in tool, research and council parts. Many rows can be live at once.',
    before: before(Spinner, { class: 'size-3.5' }),
  },
  {
    key: 'buttonBusy',
    title: '4 · Buttons & menu actions busy',
    note: 'Button loader or ring spinner in dialogs and menus: share, export, move, delete, regenerate, branch, council, research. The loader replaces the label; in the rare case that both show, the text comes first and the loader trails it.',
    before: before(BaseButtonLoader),
  },
  {
    key: 'sidebarRow',
    title: '5 · Sidebar rows — deleting / pinning / moving',
    note: 'A ring spinner at 1.125 rem turned in conversation, council and research rows, folder menus and the Brain section: a virtualised list.',
    before: before(BaseSpinner, { style: 'font-size: 1.125rem' }),
  },
  {
    key: 'composerSend',
    title: '6 · Composer — send busy & queued sends',
    note: 'A ring spinner turned in the send button while the composer was busy, a plain one on queued messages.',
    before: before(BaseSpinner),
  },
  {
    key: 'attachments',
    title: '7 · Attachments — uploading / processing tiles',
    note: 'A plain spinner turned on the composer’s tiles, an arc where attachment dialogs and settings fetched more.',
    before: before(Spinner),
  },
  {
    key: 'search',
    title: '8 · Search pending',
    note: 'A resize spinner turned in the conversation search, a ring in the search box of the Brain.',
    before: before(BaseSpinner, { variant: 'resize', style: 'font-size: 1rem' }),
  },
  {
    key: 'loadMore',
    title: '9 · Load-more & infinite scroll footers',
    note: 'An arc or ring turned above the transcript’s history, in attachment dialogs and settings, the Brain section and the Brain picker.',
    before: before(BaseSpinner, { variant: 'arc', style: 'font-size: 1rem' }),
  },
  {
    key: 'retry',
    title: '10 · Retry & refresh states',
    note: 'A resize spinner turned while the sidebar’s workspace and profile retried and the member list was read again; refresh glyphs turned during an update.',
    before: before(BaseSpinner, { variant: 'resize', style: 'font-size: 1.25rem' }),
  },
  {
    key: 'connection',
    title: '11 · Connection — the halo around the profile avatar',
    note: 'While the live connection is being made, the indicator wraps the face instead of standing beside it. Grids read as a smudge there, so the candidates are rings of dots; their knobs are the comets, the number of dots and the resting opacity.',
    before: before(BaseSpinner, { variant: 'resize', style: 'font-size: 2.5rem' }),
  },
  {
    key: 'toast',
    title: '12 · Toast loading icon',
    note: 'The icon of a loading toast. One toast shows at a time, so playful loaders with a script on every frame are welcome.',
    before: before(Spinner),
  },
]

/** What a slot compares: the indicator before the dot matrices, then the candidates. */
export function slotTiles({ key, before }: PlacementSlot): Placement[] {
  // The earlier indicator goes first, so a slot with eight candidates gives nine tiles. The array
  // is new on each call, but the tiles in it are shared.
  return [before, ...DOT_MATRIX_PLACEMENTS[key]]
}

/**
 * Carries no tier and no recommendation, as it is only the point of comparison.
 */
function before(component: Component, props: Record<string, unknown> = {}): Placement {
  return { label: 'Before', component, props }
}

/**
 * Copies a catalogue entry into a tile and adds the sizing of the place. `candidate('Drift TR',
 * compact3)` gives the props `direction: 'tr-bl'`, `dotSize: 2.5` and `cellPadding: 2`, and no
 * tier since its kind is `css`; Comet Trail gets the tier `stepped`.
 */
function candidate(title: string, sizing: Record<string, number>, recommended?: true): Placement {
  // A title that the catalogue doesn't have leaves nothing to destructure, so a typo throws while
  // the module loads and not later in a single tile.
  const { component, extraProps, kind } = DOT_MATRIX_CATALOGUE.find((entry) => entry.title === title)!
  return {
    label: title,
    component,
    props: { ...extraProps, ...sizing },
    tier: kind === 'css' ? undefined : kind,
    recommended,
  }
}

/**
 * The rings are not in the catalogue, so they bring their label and props themselves and have no
 * tier. `placementProps` knows them by this very component and leaves out the looks of the grids.
 */
function ring(label: string, props: Record<string, unknown>, recommended?: true): Placement {
  // The size comes first, so a ring could replace the 48 with its own; those above all keep it.
  return { label, component: DotMatrixHalo, props: { size: 48, ...props }, recommended }
}
