/*
 * Holds the data for comparing avatar styles side by side: today's robot and six alternatives,
 * each with a ready style, notes and sets of options. A picture comes from combining an entry's
 * `style` with one of its `palettes` and, where present, the `tuned` weights. The option names
 * belong to the individual style, so a set made for one entry doesn't carry over to another.
 * Importing this module constructs all the styles at once, along with their JSON definitions.
 */
import { Style } from '@dicebear/core'
import clay from '@dicebear/styles/clay.json'
import critters from '@dicebear/styles/critters.json'
import initialFace from '@dicebear/styles/initial-face.json'
import moods from '@dicebear/styles/moods.json'
import sprouts from '@dicebear/styles/sprouts.json'
import thumbs from '@dicebear/styles/thumbs.json'
import { userAvatarStyle } from '@/ui/avatar/userAvatarStyle'
import type { AvatarOptions } from './avatarStyles'
import { DEEP, PASTEL, primary, WHITE } from './primaryScale'

/**
 * `roles` and `tuned` are optional, and code that uses them has to cope without: `pixelbot` and
 * `initial-face` have no `roles`, and those two and `thumbs` have no `tuned`. Role values are slot
 * names without the `Color` ending, so `body: 'face'` in `moods` refers to the option `faceColor`.
 */
export interface AvatarCandidate {
  /**
   * A plain string, so the compiler doesn't notice a duplicate; keep it unique within the list.
   */
  id: string
  label: string
  /**
   * One entry, `pixelbot`, is the baseline that the others are measured against. The type doesn't
   * enforce that there is exactly one.
   */
  role: 'baseline' | 'candidate'
  license: string
  fit: string
  /**
   * A description for readers, not a setting. The times in it don't drive anything, and none of
   * the options in this list sets an animation, so changing this text leaves the picture as it is.
   */
  motion: string
  /**
   * `unknown` lets styles with differing option types share one array. The price is that the
   * compiler doesn't check option names, so a misspelt slot in a palette goes unnoticed.
   */
  style: Style<unknown>
  /**
   * All three palettes are required, even though `native` is empty in each entry, which leaves the
   * colours to the style itself. `zorvan` often offers several shades for a slot, while `mark`
   * gives each slot one shade or white. Within an entry, these two set the same slots; keep it so
   * when adding one, or switching between them would leave a slot in the style's own colours in
   * one palette and not in the other.
   */
  palettes: Record<'native' | 'zorvan' | 'mark', AvatarOptions>
  /** Which of the style's colour slots play which part in the soft and depth palettes. */
  roles?: { background: string; body: string; accents?: string[]; ink: string }
  /** Weights that make the style more like the jellyfish. */
  tuned?: AvatarOptions
  /**
   * Says in words what `tuned` changes, and is present exactly where `tuned` is. It is written by
   * hand, so edit the two together.
   */
  tunedNote?: string
}

/**
 * In `tuned`, a `Variant` map gives each part a weight relative to the others in that map. For the
 * body of `critters` the weights 4, 2, 2, 2 and 1 add up to 11, so `bell` has a share of 4 in 11,
 * about 36 %. Parts are cut by leaving them out of the map, which is how the angry faces go, so a
 * part added to the style later has to be listed here to take part. `cheeksProbability` is a
 * percentage instead, not a weight.
 */
export const AVATAR_CANDIDATES: AvatarCandidate[] = [
  {
    id: 'pixelbot',
    label: 'Pixelbot — today',
    role: 'baseline',
    license: 'CC0 1.0',
    fit: 'What a person renders as today: a 12×12 dot-lattice robot, angular and machine-flavoured, the vocabulary that the jellyfish replaces. It is here so that every candidate is judged against the incumbent under the same knobs.',
    motion: 'blinks its eyelid rows every 4.8s, swaps its smile every 9s (~29KB URI, ~1.2KB brotli)',
    style: new Style<unknown>(userAvatarStyle),
    palettes: {
      native: {},
      zorvan: { backgroundColor: DEEP, glowColor: primary(100, 200, 300, 400) },
      mark: { backgroundColor: primary(100), glowColor: primary(500) },
    },
  },
  {
    id: 'critters',
    label: 'Critters',
    role: 'candidate',
    license: 'CC0 1.0',
    fit: 'The kit’s closest species to the mark: soft creature bodies (one is literally called bell) under antennae, fins and nubs, with blush cheeks and an ink face that already winks. Its deep background, pastel body and dark ink, shared with moods and sprouts, map one to one onto the primary scale.',
    motion: 'bob + sway + blink — the same three moves the jellyfish rig performs (~6KB URI)',
    style: new Style<unknown>(critters),
    palettes: {
      native: {},
      zorvan: {
        backgroundColor: DEEP,
        bodyColor: PASTEL,
        accentColor: primary(300, 400, 200),
        inkColor: primary(950),
      },
      mark: {
        backgroundColor: primary(100),
        bodyColor: primary(500),
        accentColor: primary(400),
        inkColor: WHITE,
      },
    },
    roles: { background: 'background', body: 'body', accents: ['accent'], ink: 'ink' },
    tuned: {
      bodyVariant: { bell: 4, dome: 2, blob: 2, round: 2, squat: 1 },
      topVariant: { antennae: 2, antenna: 1, nub: 2, bobble: 2, fin: 2, sprout: 1, earsDroop: 1 },
      eyesVariant: { round: 3, happy: 2, wink: 2, bigPupils: 2, dots: 1, sleepy: 1, closedLine: 1 },
      mouthVariant: { smile: 3, tinySmile: 2, grin: 2, ooh: 1, catMouth: 1, blep: 1, open: 1 },
      cheeksProbability: 50,
    },
    tunedNote:
      'bodies weighted to bell/dome/blob/round (no blocks, towers or chimneys), tops to antennae/fins/nubs (no horns, spikes or crowns), angry/frown faces cut, wink and happy eyes boosted, blush up to 50%',
  },
  {
    id: 'moods',
    label: 'Moods',
    role: 'candidate',
    license: 'CC0 1.0',
    fit: 'One soft shape and a big ink face: the mark’s face-first language at its most minimal. Blob, pebble and bean faces make it organic, and sparkle and wink eyes are in the set. The calmest candidate.',
    motion: 'blink only, every 4.6s — quietest of the shortlist',
    style: new Style<unknown>(moods),
    palettes: {
      native: {},
      zorvan: { backgroundColor: DEEP, faceColor: PASTEL, inkColor: primary(950) },
      mark: { backgroundColor: primary(100), faceColor: primary(500), inkColor: WHITE },
    },
    roles: { background: 'background', body: 'face', ink: 'ink' },
    tuned: {
      faceVariant: { blob: 3, pebble: 2, bean: 2, circle: 1, softSquare: 1 },
      eyesVariant: { pupils: 3, bigPupils: 2, sparkle: 2, happy: 2, wink: 2, calm: 1 },
      mouthVariant: { smile: 4, bigSmile: 3, wide: 2, smileOpen: 2, grin: 1, cat: 1, laugh: 1 },
    },
    tunedNote: 'faces weighted to blob/pebble/bean, angry and frowning variants cut, sparkle + wink boosted',
  },
  {
    id: 'clay',
    label: 'Clay',
    role: 'candidate',
    license: 'CC0 1.0',
    fit: 'Hand-modelled squishy bodies (gumdrop, dollop, bell) with stitch and coil patterns. Friendly, but a clay toy on a shelf rather than a creature in water, and its light backgrounds sit apart from the app’s deep tiles.',
    motion: 'squash + peek + jiggle — the most physical of the set',
    style: new Style<unknown>(clay),
    palettes: {
      native: {},
      zorvan: {
        backgroundColor: primary(50, 100, 200),
        bodyColor: primary(400, 300, 500, 200),
        accentColor: primary(100, 300, 600),
        inkColor: primary(950),
      },
      mark: {
        backgroundColor: primary(100),
        bodyColor: primary(500),
        accentColor: primary(200),
        inkColor: WHITE,
      },
    },
    roles: { background: 'background', body: 'body', accents: ['accent'], ink: 'ink' },
    tuned: {
      bodyVariant: { bell: 3, gumdrop: 3, dollop: 2, blob: 2, egg: 1, pear: 1 },
      topVariant: { nub: 2, curl: 2, antenna: 2, loop: 1, tuft: 1, swirl: 1 },
      eyesVariant: { even: 2, big: 2, happy: 2, wink: 2, googly: 1, dots: 1 },
      mouthVariant: { smile: 3, smileBig: 2, grin: 2, o: 1, laugh: 1, cat: 1, smileTongue: 1 },
    },
    tunedNote: 'gumdrop/bell/dollop bodies, soft tops (no spikes), frowns and pouts cut',
  },
  {
    id: 'thumbs',
    label: 'Thumbs',
    role: 'candidate',
    license: 'CC0 1.0',
    fit: 'The kit’s classic minimal mascot: one rounded head, eight eyes, five mouths. Very legible at list sizes, but the silhouette is a rounded box rather than an organism, and with only 13 face parts a big workspace repeats itself.',
    motion: 'blink + a gentle sway',
    style: new Style<unknown>(thumbs),
    palettes: {
      native: {},
      zorvan: { backgroundColor: PASTEL, shapeColor: DEEP, eyesColor: WHITE, mouthColor: WHITE },
      mark: { backgroundColor: primary(100), shapeColor: primary(500), eyesColor: WHITE, mouthColor: WHITE },
    },
    roles: { background: 'background', body: 'shape', accents: ['mouth'], ink: 'eyes' },
  },
  {
    id: 'initial-face',
    label: 'Initial face',
    role: 'candidate',
    license: 'CC0 1.0',
    fit: 'The barest option: a head, eight eye variants and a fixed mouth. On the mark palette it is almost a logo family, with the most brand and the least variety. Better as a fallback or an anonymous tile than as everyone’s identity.',
    motion: 'blink only, every 5.4s',
    style: new Style<unknown>(initialFace),
    palettes: {
      native: {},
      zorvan: { backgroundColor: primary(500, 400, 600, 300), eyesColor: WHITE, mouthColor: WHITE },
      mark: { backgroundColor: primary(500), eyesColor: WHITE, mouthColor: WHITE },
    },
  },
  {
    id: 'sprouts',
    label: 'Sprouts',
    role: 'candidate',
    license: 'CC0 1.0',
    fit: 'The same family as critters, with the same faces and cheeks, but the body is a plant in a pot. On-palette, yet landlocked for a sea-creature brand. It is here to complete the comparison.',
    motion: 'bob + sway + blink, like critters',
    style: new Style<unknown>(sprouts),
    palettes: {
      native: {},
      zorvan: {
        backgroundColor: DEEP,
        potColor: PASTEL,
        plantColor: primary(400, 300, 500),
        bloomColor: primary(100, 200),
        inkColor: primary(950),
      },
      mark: {
        backgroundColor: primary(100),
        potColor: primary(500),
        plantColor: primary(400),
        bloomColor: primary(200),
        inkColor: WHITE,
      },
    },
    roles: { background: 'background', body: 'pot', accents: ['plant', 'bloom'], ink: 'ink' },
    tuned: {
      eyesVariant: { round: 3, happy: 2, wink: 2, bigPupils: 2, dots: 1, sleepy: 1 },
      mouthVariant: { smile: 3, tinySmile: 2, grin: 2, ooh: 1, catMouth: 1, tongue: 1 },
    },
    tunedNote: 'friendly eyes/mouths only — angry and frown variants cut',
  },
]
