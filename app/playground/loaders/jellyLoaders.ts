/*
 * Static catalogue of loaders animated from the jelly mark: one table of families and one of
 * variants, each variant carrying the Vue component that draws it. The two are joined by value: a
 * variant's category holds the id of its family, so gaze, with category face, belongs under "The
 * face". Both fields are plain strings, so the compiler does not notice a category that has no
 * family. The component imports are static, so loading this module loads all twelve marks,
 * whichever one is shown.
 */
import type { LoaderFamily, LoaderVariant } from './loaderTables'
import JellyLoaderAscend from './marks/JellyLoaderAscend.vue'
import JellyLoaderBio from './marks/JellyLoaderBio.vue'
import JellyLoaderBlink from './marks/JellyLoaderBlink.vue'
import JellyLoaderBob from './marks/JellyLoaderBob.vue'
import JellyLoaderBreathe from './marks/JellyLoaderBreathe.vue'
import JellyLoaderGaze from './marks/JellyLoaderGaze.vue'
import JellyLoaderGlint from './marks/JellyLoaderGlint.vue'
import JellyLoaderRise from './marks/JellyLoaderRise.vue'
import JellyLoaderScan from './marks/JellyLoaderScan.vue'
import JellyLoaderSway from './marks/JellyLoaderSway.vue'
import JellyLoaderThrust from './marks/JellyLoaderThrust.vue'
import JellyLoaderTrace from './marks/JellyLoaderTrace.vue'

/**
 * An id here is what the category of the variants below refers to, so renaming one means changing
 * every variant that uses it: water has five, light three, face two, edge and hand one each. Label
 * and blurb are display text and take no part in the join. The ids edge, light and hand also occur
 * among the logo loader families, where light and hand carry other labels, so a family id
 * identifies a family within its own list only.
 */
export const JELLY_LOADER_FAMILIES: LoaderFamily[] = [
  {
    id: 'water',
    label: 'In the water',
    blurb:
      'The whole mark as a body in motion: treading, stroking, drifting. The bell stays rigid; life comes from travel, roll and the tentacles lagging a beat behind.',
  },
  {
    id: 'edge',
    label: 'Edge signals',
    blurb:
      'The silhouette as a track: a signal runs the outline, tentacles and ball tips included. Crisp at any size.',
  },
  {
    id: 'light',
    label: 'Bioluminescence',
    blurb:
      'Masked light moves inside the true silhouette, so the glow exists only inside the mark. A whole-bell change of luminance is what survives at 14 px.',
  },
  {
    id: 'face',
    label: 'The face',
    blurb:
      'The body holds still and the face is the living part. The most character-driven family, for states about attention rather than throughput.',
  },
  {
    id: 'hand',
    label: 'Becoming',
    blurb: 'The mark assembles itself. Loaders for big page-level waits, not spinners.',
  },
]

/**
 * The variants stand grouped in the order of the families: water, edge, light, face, hand. An id
 * occurs once here, but breathe, trace, glint, blink and scan are logo loader ids too, so a lookup
 * across both catalogues needs more than the id. A successor is no key either: bob and trace both
 * name Comet Trail, and one that opens with a bracket, as for sway, names a use instead of a
 * loader. Vue warns when a component is made deeply reactive, so keep a chosen entry in a
 * shallowRef or mark its component raw.
 */
export const JELLY_LOADER_VARIANTS: LoaderVariant[] = [
  {
    id: 'bob',
    category: 'water',
    label: 'Bob',
    component: JellyLoaderBob,
    successor: 'Comet Trail (button busy)',
    feel: 'Treading water: rise, settle, a small roll, the tentacles dragging in counter-phase. The generic busy loader that stays in character, best at 20 px and up.',
  },
  {
    id: 'thrust',
    category: 'water',
    label: 'Thrust',
    component: JellyLoaderThrust,
    successor: 'Origin Wave (thinking)',
    feel: 'One swim stroke on a loop: contract, surge, sink, with the tentacles stretching a beat late. The candidate for the thinking row.',
  },
  {
    id: 'breathe',
    category: 'water',
    label: 'Breathe',
    component: JellyLoaderBreathe,
    successor: '(ambient / empty states)',
    feel: 'The mark at rest, scale and opacity swelling together. The opacity keeps it legible at 14 px. Presence, not progress.',
  },
  {
    id: 'sway',
    category: 'water',
    label: 'Sway',
    component: JellyLoaderSway,
    successor: '(queued / rhythmic waiting)',
    feel: 'A pendulum hung from the crown, the tips travelling furthest. It keeps time until the answer lands.',
  },
  {
    id: 'ascend',
    category: 'water',
    label: 'Ascend',
    component: JellyLoaderAscend,
    successor: 'Plasma Veil (composer send)',
    feel: 'The mark swims up out of the frame and the next follows from below. Directional without an arrow, for send and submit.',
  },
  {
    id: 'trace',
    category: 'edge',
    label: 'Trace',
    component: JellyLoaderTrace,
    successor: 'Comet Trail (crisp at any size)',
    feel: 'A bright signal runs once around the silhouette. The crispest option at tiny sizes.',
  },
  {
    id: 'glint',
    category: 'light',
    label: 'Glint',
    component: JellyLoaderGlint,
    successor: '(quiet busy — buttons that whisper)',
    feel: 'The mark stays whole while a sheen passes over it, then rests. The quietest, and still legible in a 14 px button slot.',
  },
  {
    id: 'bio',
    category: 'light',
    label: 'Bio Pulse',
    component: JellyLoaderBio,
    successor: 'Core Echo (generate / AI work)',
    feel: 'Two pulses of light travel from crown to tips, half a period apart and clipped to the silhouette. The on-brand sign that the model is generating.',
  },
  {
    id: 'scan',
    category: 'light',
    label: 'Scan',
    component: JellyLoaderScan,
    successor: 'CRT Glide (download / receive)',
    feel: 'A crisp line falls through the body with an afterglow above it. For download, receive and restore.',
  },
  {
    id: 'blink',
    category: 'face',
    label: 'Blink',
    component: JellyLoaderBlink,
    successor: '(attentive idle — listening)',
    feel: 'The body holds still. Every few seconds the open eye swaps for the mirrored wink, and both are shut for a beat. Attentive, not progressing.',
  },
  {
    id: 'gaze',
    category: 'face',
    label: 'Gaze',
    component: JellyLoaderGaze,
    successor: 'Prism Sweep (search)',
    feel: 'The pupil sweeps left, holds, sweeps right and glances down while the body leans into each look. For searching and checking sources.',
  },
  {
    id: 'rise',
    category: 'hand',
    label: 'Rise',
    component: JellyLoaderRise,
    successor: 'Echo Ring (page-level waits)',
    feel: 'A faint ghost stands as a vessel; the solid body fills it from tips to crown, holds and lets go. For arrival: sign-in hand-off, boot, first paint.',
  },
]
