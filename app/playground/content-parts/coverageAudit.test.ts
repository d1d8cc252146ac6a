/*
 * Holds the answer fixtures to full coverage of part types and surfaces, and to equal live and
 * stored structure. Failing entries are compared with an empty list, so a failure names them.
 */
import { CONTENT_PART_FIXTURES } from '@api/fixtures/answers'
import { PART_TYPE_CATALOGUE } from '@api/fixtures/partTypes'
import { expect, it } from 'vitest'
import { auditSurfaces, compareDialects, fixturesByPartType } from './coverageAudit'
import { FROZEN_STATES } from './frozenStates'

it('has a fixture for every part type and every surface', () => {
  const types = fixturesByPartType(CONTENT_PART_FIXTURES)
  const known = PART_TYPE_CATALOGUE.map(({ type }) => type)
  expect(known.filter((type) => !types.has(type))).toEqual([])
  // The reverse check: 'data-usage' is the one type that fixtures carry without a catalogue entry.
  expect([...types.keys()].filter((type) => !known.includes(type))).toEqual(['data-usage'])
  expect(auditSurfaces(CONTENT_PART_FIXTURES).filter(({ fixtures }) => !fixtures.length)).toEqual([])
})

it('tells the same story live and stored', () => {
  expect(compareDialects(CONTENT_PART_FIXTURES).filter(({ agrees }) => !agrees)).toEqual([])
})

it('cuts the streaming states out of their fixtures', () => {
  const empty = FROZEN_STATES.filter(({ parts }) => !parts.length)
  expect(empty.map(({ id }) => id)).toEqual(['thinking'])
})
