import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it, onTestFinished, vi } from 'vitest'

it('keeps its data when a comment in the schema changes, and sets it aside when a table does', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'zorvan-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  vi.spyOn(console, 'log').mockReturnValue()
  /** Starts with other tables, and returns what is stored. */
  async function start(schema: string, { isInterrupted = false, at = folder } = {}) {
    vi.resetModules()
    vi.doMock('./schema', () => ({ SCHEMA: schema }))
    const store = (await import('./store')).openStore(at)
    const notes = store.all<{ text: string }>('SELECT text FROM notes').map(({ text }) => text)
    store.insert('notes', { text: schema })
    if (!isInterrupted) store.markComplete()
    store.close()
    return notes
  }
  const first = 'CREATE TABLE IF NOT EXISTS notes (text TEXT);'
  const explained = `-- What people note.\n${first}`
  const second = first.replace('text TEXT', 'text TEXT, author TEXT')
  expect(await start(first)).toEqual([])
  expect(await start(explained)).toEqual([first])
  expect(await start(second, { isInterrupted: true })).toEqual([])
  expect(await start(second)).toEqual([])
  expect(await start(first, { at: join(folder, 'earlier') })).toEqual([first, explained])
})
