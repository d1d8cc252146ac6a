import { expect, test } from 'vitest'
import { withMediaType } from './pickedFile'

test.each([
  ['index.ts', 'video/mp2t', ['text/*'], 'text/plain'],
  ['film.ts', 'video/mp2t', ['text/*', 'video/*'], 'video/mp2t'],
  ['data.json', 'application/json', ['application/json'], 'application/json'],
  ['notes.md', '', ['text/*'], 'text/plain'],
  ['plan.pdf', 'application/pdf', ['text/*'], 'application/pdf'],
  ['core', '', ['text/*'], 'application/octet-stream'],
])('%s, known as "%s", goes to a model that takes %s as %s', (name, type, allowed, expected) => {
  expect(withMediaType(new File(['x'], name, { type }), allowed).type).toBe(expected)
})
