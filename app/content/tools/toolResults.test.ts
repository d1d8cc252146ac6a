/*
 * Checks that tool outputs are either read completely or refused with null. Receipts, web results
 * and memories are tested with small literal answers, bare or in an envelope, and the refusals
 * show which fields a parser insists on.
 */
import { describe, expect, it } from 'vitest'
import {
  parseBrainDeleteReceipt,
  parseBrainMemories,
  parseBrainSaveReceipt,
  parseWebSearchResults,
} from './toolResults'

/**
 * A valid receipt for two entries; the tests override one or two fields to reach an edge.
 */
const saved = (fields = {}) => ({
  status: 'completed',
  brainId: 'b',
  brainName: 'Atlas',
  saved: 2,
  conflicts: 0,
  ...fields,
})
/**
 * Called without an id, it yields a saved entry that cannot be linked to.
 */
const entry = (entryId?: string) => ({ status: 'saved', entryId })

describe('Brain receipts', () => {
  it.each([
    ['several entries', saved(), { saved: 2, entryId: null }],
    [
      'one entry with its id',
      saved({ saved: 1, results: [entry('e1'), { status: 'similar_found' }] }),
      { entryId: 'e1' },
    ],
    ['a JSON envelope', { type: 'json', value: saved() }, { status: 'completed' }],
    ['an error', { status: 'error', code: 'full' }, { status: 'error', code: 'full' }],
  ])('reads %s', (_, output, expected) => {
    expect(parseBrainSaveReceipt(output)).toMatchObject(expected)
  })

  // A saved count of 1 must come with exactly one saved entry and its id. The text envelope is
  // refused although its value is a valid receipt, since saves are read only from a JSON envelope
  // or bare.
  it.each([
    ['one entry without results', saved({ saved: 1 })],
    ['one entry that names two', saved({ saved: 1, results: [entry('e1'), entry('e2')] })],
    ['one entry without its id', saved({ saved: 1, results: [entry()] })],
    ['half an entry', saved({ saved: 0.5 })],
    ['a text envelope', { type: 'text', value: saved() }],
    ['an error without a code', { status: 'error' }],
    ['nothing', null],
  ])('refuses %s', (_, output) => {
    expect(parseBrainSaveReceipt(output)).toBeNull()
  })

  it('reads deletions', () => {
    const output = { status: 'completed', brainName: 'Atlas', deleted: 2, failed: 1 }
    expect(parseBrainDeleteReceipt({ type: 'json', value: output })).toEqual(output)
    // The code is required for an error but left out of the result, as the next case confirms.
    expect(parseBrainDeleteReceipt({ status: 'error', code: 'x' })).toEqual({ status: 'error' })
    expect(parseBrainDeleteReceipt({ status: 'error' })).toBeNull()
  })
})

it('reads web results, all or none', () => {
  const results = [
    { url: 'https://www.a.example/x', title: '', image: 'i' },
    { url: 'not an address', title: 'T' },
  ]
  expect(parseWebSearchResults({ results })).toEqual([
    { url: results[0]!.url, title: results[0]!.url, domain: 'a.example', favicon: null, image: 'i' },
    { url: 'not an address', title: 'T', domain: 'not an address', favicon: null, image: null },
  ])
  // One entry without a `url` refuses the two good ones as well.
  expect(parseWebSearchResults({ results: [...results, { title: 'no address' }] })).toBeNull()
})

it('reads Brain memories from the first list there is', () => {
  const hits = [{ entryId: 'e1', similarity: 0.9 }]
  // `hits` wins although `entries` is a list too, and the missing title is replaced by the id.
  expect(parseBrainMemories({ hits, entries: [] })).toMatchObject({
    mode: 'hits',
    memories: [{ title: 'e1' }],
  })
  // A `hits` field that is no list is passed over in favour of the next name.
  expect(parseBrainMemories({ hits: 3, entries: [{ id: 'e2', content: 'c' }] })).toMatchObject({
    mode: 'entries',
    memories: [{ entryId: 'e2', snippet: 'c' }],
  })
  // The entry that was asked about moves to `root` and leaves the neighbours.
  expect(parseBrainMemories({ neighbors: [{ entryId: 'e1' }, { entryId: 'e2' }] }, 'e2')).toMatchObject({
    root: { entryId: 'e2' },
    memories: [{ entryId: 'e1' }],
  })
  expect(parseBrainMemories({ hits: [{ title: 'no id' }] })).toBeNull()
})
