// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest'
import type { PhoneShell } from '../platform/phoneShell'
import { saveBlob } from './fileSave'

afterEach(() => {
  delete window.ombrixPhone
})

test.each([
  ['notes.CSV', '', 'notes.CSV', 'text/csv'],
  ['a.md', 'text/markdown;charset=utf-8', 'a.md', 'text/markdown'],
  ['why: a*b?.txt', '', 'why- a-b-.txt', 'text/plain'],
  ['notes.bin', '', 'notes.bin', 'application/octet-stream'],
  ['../../evil\n.txt', '', '..-..-evil-.txt', 'text/plain'],
])('%j is saved inside the documents folder of the phone', async (given, type, filename, mimeType) => {
  const paths: string[] = []
  const files = { write: async (path: string) => `file:///${paths.push(path)}` }
  window.ombrixPhone = { platform: 'android', files } as unknown as PhoneShell
  const result = await saveBlob(new Blob(['x'], { type }), given, { nativeFolder: 'Zorvan/exports' })
  expect(result).toEqual({
    status: 'saved',
    file: { platform: 'phone', filename, mimeType, uri: 'file:///1' },
  })
  expect(paths[0]!.replace(/\d+_/, '')).toBe(`Zorvan/exports/${filename}`)
})
