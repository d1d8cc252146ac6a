/*
 * Guards the hand-kept knob list against drifting from the presentation's fields, and checks the
 * patch text made from a known older presentation.
 */
import { expect, test } from 'vitest'
import { DEMO_PRESENTATION } from './demo/scenario'
import { diffPresentation, HERO_DEMO_BEFORE, presentationPatchText } from './dial'
import { HERO_LAB_KNOB_GROUPS } from './dialKnobs'

test('every field of the presentation has exactly one knob', () => {
  const keys = HERO_LAB_KNOB_GROUPS.flatMap(({ knobs }) => knobs.map(({ key }) => key))
  // Sorting frees the order of the knobs, but a missing, extra or doubled key still fails.
  expect(keys.sort()).toEqual(Object.keys(DEMO_PRESENTATION).sort())
})

test('the patch holds what differs, as code', () => {
  expect(diffPresentation(structuredClone(DEMO_PRESENTATION))).toEqual([])
  // The first line is the header comment, not a change.
  const lines = presentationPatchText(diffPresentation(HERO_DEMO_BEFORE)).split('\n').slice(1)
  // `HERO_DEMO_BEFORE` overrides 14 fields, so the count expects one of them to equal the shipped
  // value.
  expect(lines).toHaveLength(13)
  expect(lines).toEqual(
    expect.arrayContaining(["composer: 'expanded',", 'height: { base: 26, sm: 30, lg: 34, xl: 36 },']),
  )
})
