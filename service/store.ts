import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'
import { ServiceError } from './route'
import { SCHEMA } from './schema'

export type Store = ReturnType<typeof openStore>

type Value = string | number | null

const isStorable = (value: unknown) => typeof value === 'string' || Number.isFinite(value) || value === null

/** Each version of the tables has a folder of its own, so that it finds its data again. Comments don't count. */
const SCHEMA_VERSION = createHash('sha256')
  .update(SCHEMA.replace(/--.*|\s/g, ''))
  .digest('hex')
  .slice(0, 8)

function isComplete(file: string) {
  const database = new Database(file)
  const { user_version } = database.prepare('PRAGMA user_version').get() as { user_version: number }
  database.close()
  return user_version > 0
}

/** Everything the service remembers, in one embedded database. */
export function openStore(parent: string) {
  const folder = join(parent, SCHEMA_VERSION)
  const file = join(folder, 'zorvan.db')
  if (existsSync(file) && !isComplete(file)) rmSync(folder, { recursive: true })
  mkdirSync(folder, { recursive: true })
  const database = new Database(file)
  database.pragma('journal_mode = WAL')
  // Doesn't wait for the disk after every change. A power failure may lose the last changes, but can't
  // corrupt the database.
  database.pragma('synchronous = NORMAL')
  database.exec(SCHEMA)

  const statements = new Map<string, Database.Statement>()
  const prepared = (sql: string, values: Value[]) => {
    // libsql crashes the process for other value types.
    if (!values.every(isStorable)) throw new ServiceError(422, 'INVALID_INPUTS')
    const statement = statements.get(sql) ?? database.prepare(sql)
    statements.set(sql, statement)
    return statement
  }

  /** What waits for the end of a transaction. */
  let effects: (() => void)[] | undefined

  return {
    database,
    folder,
    all: <Row>(sql: string, ...values: Value[]) => prepared(sql, values).all(...values) as Row[],
    one: <Row>(sql: string, ...values: Value[]) => prepared(sql, values).get(...values) as Row | undefined,
    run: (sql: string, ...values: Value[]) => prepared(sql, values).run(...values).changes,
    insert(table: string, row: Record<string, Value>) {
      const columns = Object.keys(row)
      const values = Object.values(row)
      const marks = columns.map(() => '?')
      prepared(`INSERT INTO ${table} (${columns}) VALUES (${marks})`, values).run(...values)
    },
    /** Changes the given columns of one row. */
    update(table: string, id: string, changes: Record<string, Value | undefined>) {
      const given = Object.entries(changes).filter(
        (change): change is [string, Value] => change[1] !== undefined,
      )
      if (given.length === 0) return
      const columns = given.map(([column]) => `${column} = ?`)
      const values = [...given.map(([, value]) => value), id]
      prepared(`UPDATE ${table} SET ${columns} WHERE id = ?`, values).run(...values)
    },
    /** Stores all that `work` writes, or nothing. */
    transaction<Result>(work: () => Result): Result {
      const waiting: (() => void)[] = []
      let result: Result
      database.exec('BEGIN')
      effects = waiting
      try {
        result = work()
        database.exec('COMMIT')
      } catch (error) {
        // A full disk has already ended it.
        if (database.inTransaction) database.exec('ROLLBACK')
        throw error
      } finally {
        effects = undefined
      }
      for (const effect of waiting) effect()
      return result
    },
    /** Runs `effect` once the transaction is stored, and never if it fails. Without one, at once. */
    afterCommit(effect: () => void) {
      if (effects) effects.push(effect)
      else effect()
    },
    /** Until then, the next start begins anew: this one was interrupted. */
    markComplete: () => database.pragma('user_version = 1'),
    isOpen: () => database.open,
    close: () => database.close(),
  }
}
