/*
 * Checks that avatar settings turn into the right drawing options, and that the slot and variant
 * names a candidate uses exist in its style. The first table compares options without drawing; the
 * other two tests render with the fixed seed Mina and search the decoded SVG.
 */
import { expect, it } from 'vitest'
import { AVATAR_CANDIDATES } from './candidates'
import { AVATAR_PALETTE_CHOICES, type AvatarKnobs, DEFAULT_KNOBS } from './knobs'
import { candidateOptions, renderCandidateAvatar, styleParts, tunedVariantNames } from './renderCandidate'

const candidate = (wanted: string) => AVATAR_CANDIDATES.find(({ id }) => id === wanted)!

it.each<[string, Partial<AvatarKnobs>, object]>([
  ['pixelbot', { palette: 'depth' }, { backgroundColor: ['DFE0FF'], glowColor: ['3C44FF'] }],
  ['sprouts', { palette: 'soft' }, { potColor: ['FFFFFF'], inkColor: ['3C44FF'], bloomColor: ['F4F4FF'] }],
  [
    'thumbs',
    { palette: 'depth', fill: 'radial' },
    {
      backgroundColor: ['00000000'],
      backgroundColorFill: 'radial',
      shapeColor: ['656BFF', '040EFF'],
      shapeColorOrder: 'fixed',
      mouthColor: ['8E93FF'],
    },
  ],
  [
    'critters',
    { radius: 20, motion: 'fast' },
    { cheeksProbability: 50, borderRadius: 20, animationVariant: 'fast' },
  ],
  ['critters', { tuned: false }, expect.not.objectContaining({ cheeksProbability: 50 })],
])('builds the options of %s under %j', (id, knobs, expected) => {
  // Only the listed keys are compared, so a row names just the options it is about; the other
  // knobs stay at their defaults.
  expect(candidateOptions(candidate(id), { ...DEFAULT_KNOBS, ...knobs })).toMatchObject(expected)
})

it.each(AVATAR_CANDIDATES)(
  '$id draws in every palette, and names only slots and variants that exist',
  (entry) => {
    for (const { value: palette } of AVATAR_PALETTE_CHOICES) {
      const knobs = { ...DEFAULT_KNOBS, palette, scale: 0.4, rotate: -180, translateY: 40, radius: 50 }
      expect(decodeURIComponent(renderCandidateAvatar(entry, 'Mina', knobs))).toContain('@keyframes')
      // Takes the slot out of an option name: bodyColor gives body, while bodyColorFill does not
      // end in Color and adds nothing.
      const slots = Object.keys(candidateOptions(entry, knobs)).flatMap(
        (name) => name.match(/.+(?=Color$)/) ?? [],
      )
      expect([...entry.style.colors().keys()]).toEqual(expect.arrayContaining(slots))
    }
    // A part without tuned weights is compared with an empty list, which passes.
    for (const { name, variants } of styleParts(entry))
      expect(variants).toEqual(expect.arrayContaining(tunedVariantNames(entry, name) ?? []))
  },
)

it('draws a pinned variant that the tuning leaves out', () => {
  const draw = (extra = {}) =>
    decodeURIComponent(renderCandidateAvatar(candidate('critters'), 'Mina', DEFAULT_KNOBS, extra))
  // Seed and knobs are the same in both draws, so only the pinned variant can bring the tower in.
  expect(draw()).not.toContain('body-tower')
  expect(draw({ bodyVariant: ['tower'] })).toContain('body-tower')
})
