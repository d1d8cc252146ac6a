import type { GlyphKey } from './glyphs'
import type { BRAIN_FACE_MASKS } from './silhouettes'

type BrainFaceFamily = 'tile' | 'shape' | 'node'

export interface BrainFaceDesign {
  id: string
  name: string
  tag: string
  family: BrainFaceFamily
  mask?: keyof typeof BRAIN_FACE_MASKS
  glyph?: GlyphKey
  base?: 'glass' | 'gradient' | 'wash'
  face?: 'neutral' | 'full'
  blurb: string
}

/** How a design is drawn. */
export interface BrainFaceLook {
  design?: string
  shape?: 'rounded' | 'circle'
  grain?: boolean
  wobble?: boolean
  /** A brain icon that gives way to the face on hover. */
  reveal?: boolean
}

export type BrainFaceSettings = Required<Omit<BrainFaceLook, 'design'>>

export const BRAIN_FACE_FAMILIES: { id: BrainFaceFamily; label: string; hint: string }[] = [
  { id: 'tile', label: 'Faces on tiles', hint: 'a doodle face on a background — the Brain keeps its square' },
  { id: 'shape', label: 'Brain silhouettes', hint: 'the tile is gone; the avatar is a brain' },
  { id: 'node', label: 'Node glyphs', hint: 'the avatar is a piece of the map: discs and links' },
]

export const BRAIN_FACE_DESIGNS: BrainFaceDesign[] = [
  {
    id: 'glass',
    name: 'Glass',
    tag: 'previous',
    family: 'tile',
    base: 'glass',
    blurb:
      'The gradient tile that Brains used to wear. No face, identity by colour alone: the baseline that was beaten.',
  },
  {
    id: 'doodle-glass',
    name: 'Doodle on glass',
    tag: 'subtle',
    family: 'tile',
    base: 'glass',
    face: 'neutral',
    blurb: 'The glass tile with the landing page’s doodle face drawn over it. The smallest possible step.',
  },
  {
    id: 'doodle-orb',
    name: 'Doodle orb',
    tag: 'landing DNA',
    family: 'tile',
    base: 'gradient',
    face: 'neutral',
    blurb:
      'The landing page’s orb at tile size: a vivid gradient and the neutral doodle face, both hashed from the Brain’s id.',
  },
  {
    id: 'sticker',
    name: 'Sticker',
    tag: 'quiet',
    family: 'tile',
    base: 'wash',
    face: 'neutral',
    blurb:
      'The face on a near-white wash with a tinted ring. Personality without loud colour, the same in both themes.',
  },
  {
    id: 'croodles-orb',
    name: 'Croodles orb',
    tag: 'maximal',
    family: 'tile',
    base: 'gradient',
    face: 'full',
    blurb: 'The full doodle style, with hair, mustaches and scribbles, on the orb’s gradient.',
  },
  {
    id: 'brain-lobes',
    name: 'Brain lobes',
    tag: 'shaped',
    family: 'shape',
    mask: 'lobes',
    base: 'gradient',
    face: 'neutral',
    blurb:
      'The avatar is a brain: two lobes seen from the front mask the gradient, and the face peeks through.',
  },
  {
    id: 'brain-hemis',
    name: 'Hemispheres',
    tag: 'top view',
    family: 'shape',
    mask: 'hemis',
    base: 'gradient',
    face: 'neutral',
    blurb:
      'A generated top view: scalloped hemispheres around the central fissure, fold lines over the gradient, the face on top.',
  },
  {
    id: 'brain-circuit',
    name: 'Circuit brain',
    tag: 'AI',
    family: 'shape',
    mask: 'circuit',
    base: 'gradient',
    blurb: 'A brain whose carved circuit traces become see-through detail. No face.',
  },
  {
    id: 'brain-sparkle',
    name: 'Sparkle brain',
    tag: 'shipped until 2026-08-11',
    family: 'shape',
    mask: 'sparkle',
    base: 'gradient',
    blurb: 'A brain with a carved sparkle and two floating stars, in pure gradient.',
  },
  {
    id: 'node-triad',
    name: 'Triad',
    tag: 'minimal',
    family: 'node',
    glyph: 'triad',
    blurb:
      'Three discs and three edges, the smallest drawing that means connected. It survives the sidebar dot best.',
  },
  {
    id: 'node-hub',
    name: 'Hub',
    tag: 'star',
    family: 'node',
    glyph: 'hub',
    blurb: 'One memory with six hanging off it, as the map looks around a well-linked entry.',
  },
  {
    id: 'node-constellation',
    name: 'Constellation',
    tag: 'shipped · per Brain',
    family: 'node',
    glyph: 'constellation',
    blurb:
      'Generated from the seed, with its own node count, scatter and edges. An identity, and literally a small map.',
  },
  {
    id: 'node-molecule',
    name: 'Molecule',
    tag: 'structured',
    family: 'node',
    glyph: 'molecule',
    blurb: 'A closed ring bonded to its centre: structure rather than a star.',
  },
  {
    id: 'node-synapse',
    name: 'Synapse',
    tag: 'neural',
    family: 'node',
    glyph: 'synapse',
    blurb: 'Soma, dendrites, axon, terminals: the one glyph that is still anatomy.',
  },
  {
    id: 'node-cortex',
    name: 'Dot cortex',
    tag: 'brain + graph',
    family: 'node',
    glyph: 'cortex',
    blurb:
      'A brain built out of nodes: two mirrored lobes, a fissure and two links across the midline. Its discs merge at 16 px.',
  },
  {
    id: 'node-orbit',
    name: 'Orbit',
    tag: 'curved',
    family: 'node',
    glyph: 'orbit',
    blurb: 'The only curved web: three discs ride a ring around a centre.',
  },
  {
    id: 'node-lattice',
    name: 'Lattice',
    tag: 'dense',
    family: 'node',
    glyph: 'lattice',
    blurb: 'A 3×3 grid with every row and column joined and no hub. The densest.',
  },
]

export const findDesign = (wanted: string) => BRAIN_FACE_DESIGNS.find(({ id }) => id === wanted)

export const designsOf = (family: BrainFaceFamily) =>
  BRAIN_FACE_DESIGNS.filter((design) => design.family === family)

/** A shaped design is its own silhouette: corners don't apply to it. */
export const isShaped = ({ mask, glyph }: Partial<BrainFaceDesign>) => Boolean(mask ?? glyph)
