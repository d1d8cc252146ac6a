import { expect, test } from 'vitest'
import { buildExportFileName, sanitizeFileName } from './fileNames'
import { fileMimeType } from './fileSave'

test.each([
  ['Trip notes: May', 'pdf', undefined, 'Trip_notes-_May.pdf'],
  ['???', 'markdown', undefined, 'conversation.md'],
  [null, 'markdown', 'm1', 'conversation_m1.md'],
  ['a'.repeat(100), 'csv', undefined, `${'a'.repeat(80)}.csv`],
  [`${'a'.repeat(79)} b`, 'csv', undefined, `${'a'.repeat(79)}.csv`],
  [`${'a'.repeat(79)}😀`, 'csv', undefined, `${'a'.repeat(79)}.csv`],
  ['سفر به یزد', 'html', undefined, 'سفر_به_یزد.html'],
])('%j as %s', (title, format, suffix, expected) => {
  expect(buildExportFileName(title, format, 'conversation', suffix)).toBe(expected)
})

test('a name is never a path', () => {
  expect(sanitizeFileName(' ../../etc/passwd\0 ')).toBe('..-..-etc-passwd')
  expect(sanitizeFileName('..')).toBe('')
})

test('a name cannot hide its extension, and keeps its half-spaces and underscores', () => {
  expect(sanitizeFileName('holiday\u202egpj.exe')).toBe('holiday-gpj.exe')
  expect(sanitizeFileName('__init__.py')).toBe('__init__.py')
  expect(sanitizeFileName('نامه\u200cها.pdf')).toBe('نامه\u200cها.pdf')
})

test.each([
  ['text/markdown; charset=utf-8', 'a.md', 'text/markdown'],
  ['', 'notes.CSV', 'text/csv'],
  ['', 'notes.bin', 'application/octet-stream'],
])('a blob of type %j named %s', (type, name, expected) => {
  expect(fileMimeType(new Blob([], { type }), name)).toBe(expected)
})
