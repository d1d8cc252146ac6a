/**
 * Lists the choices for drawing avatars and derives the type of one full setting from them. Each
 * list marked as const yields a union through [number], so a new entry widens AvatarKnobs by
 * itself. NO_TRANSFORMS is the shared neutral state: DEFAULT_KNOBS spreads it and hasTransforms
 * compares against it, so the defaults count as untransformed.
 */
export const AVATAR_PALETTE_CHOICES = [
  { value: 'native', label: 'DiceBear defaults', note: 'the style’s own palette, untouched' },
  { value: 'zorvan', label: 'Zorvan family', note: 'deep primary tile, pastel body, near-black ink' },
  { value: 'mark', label: 'Mark (flat blue)', note: 'the mark’s own weight: solid #3C44FF body, white ink' },
  {
    value: 'soft',
    label: 'Soft (light body)',
    note: 'white body, primary ink — as near an outline as a filled style gets',
  },
  { value: 'depth', label: 'Depth (gradient body)', note: 'body graded 400→600, white ink, no tile' },
] as const
export const FILL_MODES = ['solid', 'linear', 'radial'] as const
export const MOTION_PACES = ['none', 'slowest', 'slow', 'medium', 'fast', 'fastest'] as const
export const FLIP_MODES = ['none', 'horizontal', 'vertical', 'both'] as const

export interface AvatarKnobs {
  palette: (typeof AVATAR_PALETTE_CHOICES)[number]['value']
  fill: (typeof FILL_MODES)[number]
  motion: (typeof MOTION_PACES)[number]
  tuned: boolean
  scale: number
  radius: number
  rotate: number
  translateY: number
  flip: (typeof FLIP_MODES)[number]
}

export const NO_TRANSFORMS = { scale: 1, radius: 0, rotate: 0, translateY: 0, flip: 'none' } as const
export const DEFAULT_KNOBS: AvatarKnobs = {
  palette: 'zorvan',
  fill: 'solid',
  motion: 'slow',
  tuned: true,
  ...NO_TRANSFORMS,
}

/** The backdrops that avatars are judged on, as classes. */
export const AVATAR_SURFACES = [
  { value: 'bg-hover/40 text-ink', label: 'app surface' },
  { value: 'bg-page text-ink', label: 'card' },
  { value: 'bg-ink/90 text-page', label: 'inverted' },
]

export const SAMPLE_SEEDS = [
  'Mina',
  'Omid',
  'Sara',
  'Kian',
  'Leila',
  'Arash',
  'Niloo',
  'Reza',
  'Shirin',
  'Babak',
  'Yasi',
  'Dara',
]

/**
 * Looks at the five transform knobs only; palette, fill, motion and tuned do not count. A radius
 * of 20 gives true, the defaults give false.
 */
export const hasTransforms = (knobs: AvatarKnobs) =>
  Object.entries(NO_TRANSFORMS).some(([name, value]) => knobs[name as keyof AvatarKnobs] !== value)

/**
 * Makes as many seeds as the sample list holds, here 12. The slice drops the leading "0." and
 * keeps up to eight base-36 digits.
 */
export const randomSeeds = () => SAMPLE_SEEDS.map(() => Math.random().toString(36).slice(2, 10))
