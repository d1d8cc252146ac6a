/*
 * Catalogue of loaders animated from the logo mark, in the same two-table shape as the jelly
 * loaders, so code written against LoaderFamily and LoaderVariant can take either pair. To get
 * from a family to its marks, keep the variants whose category equals the family's id and render
 * their component: eyes yields pulse, blink and swap. The tables are plain constants, and nothing
 * here filters, sorts or checks them. A new loader takes both an import and an entry; a wrong
 * import path fails the build, while a misspelt category still compiles and leaves the loader
 * outside every family.
 */
import LogoBeat from '../logo-mark/designs/LogoBeat.vue'
import LogoBlink from '../logo-mark/designs/LogoBlink.vue'
import LogoBreathe from '../logo-mark/designs/LogoBreathe.vue'
import LogoComet from '../logo-mark/designs/LogoComet.vue'
import LogoDraw from '../logo-mark/designs/LogoDraw.vue'
import LogoDualTrace from '../logo-mark/designs/LogoDualTrace.vue'
import LogoFlip from '../logo-mark/designs/LogoFlip.vue'
import LogoFlow from '../logo-mark/designs/LogoFlow.vue'
import LogoFocus from '../logo-mark/designs/LogoFocus.vue'
import LogoGlint from '../logo-mark/designs/LogoGlint.vue'
import LogoInk from '../logo-mark/designs/LogoInk.vue'
import LogoMarch from '../logo-mark/designs/LogoMarch.vue'
import LogoPulse from '../logo-mark/designs/LogoPulse.vue'
import LogoRock from '../logo-mark/designs/LogoRock.vue'
import LogoSatellite from '../logo-mark/designs/LogoSatellite.vue'
import LogoScan from '../logo-mark/designs/LogoScan.vue'
import LogoSerpent from '../logo-mark/designs/LogoSerpent.vue'
import LogoSwap from '../logo-mark/designs/LogoSwap.vue'
import LogoSweep from '../logo-mark/designs/LogoSweep.vue'
import LogoTrace from '../logo-mark/designs/LogoTrace.vue'
import type { LoaderFamily, LoaderVariant } from './loaderTables'

/**
 * The twenty variants below spread unevenly over these ids: edge has three, hand two, light six,
 * eyes three and whole six. This table is written by hand and not derived from the variants, so a
 * family whose last variant is removed stays listed with nothing under it. The order here, edge,
 * hand, light, eyes, whole, is also the order in which the variants are grouped, so moving a
 * family means moving its block below if the two are to stay aligned. It differs from the jelly
 * list, where light comes before hand.
 */
export const LOGO_LOADER_FAMILIES: LoaderFamily[] = [
  {
    id: 'edge',
    label: 'Edge signals',
    blurb: 'The silhouette as a track: strokes run the outline. Cheap, crisp and legible on any background.',
  },
  {
    id: 'hand',
    label: 'Handwriting',
    blurb: 'The mark assembles itself. Big-moment loaders for page-level waits, not spinners.',
  },
  {
    id: 'light',
    label: 'Inner light',
    blurb: 'Masked energy moves inside the ribbon’s true edges: the light exists only where the mark does.',
  },
  {
    id: 'eyes',
    label: 'The eyes',
    blurb: 'The two dots are the living part and the ribbon stays put. The most character-driven family.',
  },
  {
    id: 'whole',
    label: 'The whole mark',
    blurb: 'The complete mark as one moving object: rotation, rhythm, optics and company.',
  },
]

/**
 * The id, not the label, ties an entry to its component: flip is shown as Half-Turn, rock as
 * Metronome and flow as Current, while dual-trace uses LogoDualTrace. Keep ids unique within this
 * list, as they are now. The successor is free text in several forms: one loader with its use in
 * brackets, two loaders parted by a slash, as for flow, or a bracketed use alone, as for march.
 * Echo Ring appears under draw, swap and flip, so the field cannot serve as a key or be split by
 * one simple rule.
 */
export const LOGO_LOADER_CATALOG: LoaderVariant[] = [
  {
    id: 'trace',
    category: 'edge',
    label: 'Neon Trace',
    component: LogoTrace,
    successor: 'Comet Trail (save / button actions)',
    feel: 'One signal laps the outline. The generic busy sign that stays on the mark at any size.',
  },
  {
    id: 'dual-trace',
    category: 'edge',
    label: 'Dual Trace',
    component: LogoDualTrace,
    successor: 'Infinity Run (paired work)',
    feel: 'Two signals chase each other, always opposite: the twin theme moved to the edge.',
  },
  {
    id: 'march',
    category: 'edge',
    label: 'Ant March',
    component: LogoMarch,
    successor: '(long-running background work)',
    feel: 'The dashed outline crawls and never arrives. Patient throughput.',
  },
  {
    id: 'draw',
    category: 'hand',
    label: 'Self-Draw',
    component: LogoDraw,
    successor: 'Echo Ring (page-level waits)',
    feel: 'The outline writes itself, fills and opens its eyes. For arrival: sign-in hand-off, invitations, wherever the product introduces itself.',
  },
  {
    id: 'ink',
    category: 'hand',
    label: 'Ink Fill',
    component: LogoInk,
    successor: 'Core Echo (generate / AI work)',
    feel: 'Two pens write the knot in thick ink and meet in the middle. Creation in progress.',
  },
  {
    id: 'comet',
    category: 'light',
    label: 'Twin Comets',
    component: LogoComet,
    successor: 'Infinity Run / Origin Wave (thinking, streaming)',
    feel: 'A soft spark travels each half of the knot. Continuous thought moving through the mark.',
  },
  {
    id: 'serpent',
    category: 'light',
    label: 'Serpent',
    component: LogoSerpent,
    successor: 'Serpent (organize / move)',
    feel: 'A hard-edged worm threads each loop. For moving things between places.',
  },
  {
    id: 'flow',
    category: 'light',
    label: 'Current',
    component: LogoFlow,
    successor: 'Flux Columns / CRT Glide (transfer)',
    feel: 'A wide band of light washes through. Data on the move, directional without being literal.',
  },
  {
    id: 'scan',
    category: 'light',
    label: 'Scanline',
    component: LogoScan,
    successor: 'CRT Glide (download / receive)',
    feel: 'A line falls through the mark and leaves an afterglow. Bytes arriving.',
  },
  {
    id: 'glint',
    category: 'light',
    label: 'Glint',
    component: LogoGlint,
    successor: '(quiet busy — small slots, buttons)',
    feel: 'The mark stays whole while a sheen passes now and then. Busy that whispers.',
  },
  {
    id: 'sweep',
    category: 'light',
    label: 'Beacon Sweep',
    component: LogoSweep,
    successor: 'Radar Arc (tool calls / scanning)',
    feel: 'A lighthouse beam circles the knot. Scanning outward: tools working, research running.',
  },
  {
    id: 'pulse',
    category: 'eyes',
    label: 'Twin Pulse',
    component: LogoPulse,
    successor: 'Heart Pulse (people / workspaces)',
    feel: 'The eyes beat in turn. A heartbeat, for people and membership.',
  },
  {
    id: 'blink',
    category: 'eyes',
    label: 'Blink',
    component: LogoBlink,
    successor: '(attentive idle — listening)',
    feel: 'A single blink, then a double, never in sync. Attentive and listening, not progressing.',
  },
  {
    id: 'swap',
    category: 'eyes',
    label: 'Seat Swap',
    component: LogoSwap,
    successor: 'Echo Ring (sync / exchange)',
    feel: 'Each eye arcs into the other’s seat and lands with a spring. Exchange, handshake, sync.',
  },
  {
    id: 'flip',
    category: 'whole',
    label: 'Half-Turn',
    component: LogoFlip,
    successor: 'Echo Ring (sync)',
    feel: 'Half a turn, and the knot is itself again. A discrete working-then-done beat.',
  },
  {
    id: 'beat',
    category: 'whole',
    label: 'Double Beat',
    component: LogoBeat,
    successor: 'Heart Pulse (people, more insistent)',
    feel: 'Thump, thump, rest: the classic two-pulse heartbeat, with the eyes flashing on each.',
  },
  {
    id: 'rock',
    category: 'whole',
    label: 'Metronome',
    component: LogoRock,
    successor: '(rhythmic waiting / queued)',
    feel: 'The mark swings like a pendulum, keeping time until the answer lands.',
  },
  {
    id: 'focus',
    category: 'whole',
    label: 'Focus',
    component: LogoFocus,
    successor: '(content resolving)',
    feel: 'A soft cloud resolves into the mark: the answer coming into focus.',
  },
  {
    id: 'breathe',
    category: 'whole',
    label: 'Breathe',
    component: LogoBreathe,
    successor: '(ambient / empty states)',
    feel: 'Presence rather than progress, for idle screens and the moment before content lands.',
  },
  {
    id: 'satellite',
    category: 'whole',
    label: 'Satellite',
    component: LogoSatellite,
    successor: '(background activity around a stable core)',
    feel: 'A moon circles the resting mark. The system is busy on your behalf.',
  },
]
