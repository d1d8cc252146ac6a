import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'

export type Store = ReturnType<typeof openStore>

/** Everything the service remembers, in one embedded database. */
export function openStore(folder: string) {
  mkdirSync(folder, { recursive: true })
  const database = new Database(join(folder, 'zorvan.db'))
  database.pragma('journal_mode = WAL')
  return { database, folder }
}
