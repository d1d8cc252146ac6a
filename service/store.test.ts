import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it, onTestFinished, vi } from 'vitest'

it('keeps its data when a comment in the schema changes, and finds it again after other tables', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'zorvan-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  /** Starts with other tables, and returns what is stored. */
  async function start(schema: string, { isInterrupted = false } = {}) {
    vi.resetModules()
    vi.doMock('./schema', () => ({ SCHEMA: schema }))
    const store = (await import('./store')).openStore(folder)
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
  expect(await start(first)).toEqual([first, explained])
})
