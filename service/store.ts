import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'
import { SCHEMA } from './schema'

export type Store = ReturnType<typeof openStore>

type Value = string | number | null

/** Everything the service remembers, in one embedded database. */
export function openStore(folder: string) {
  mkdirSync(folder, { recursive: true })
  const database = new Database(join(folder, 'zorvan.db'))
  database.pragma('journal_mode = WAL')
  database.exec(SCHEMA)

  const statements = new Map<string, Database.Statement>()
  const prepared = (sql: string) => {
    const statement = statements.get(sql) ?? database.prepare(sql)
    statements.set(sql, statement)
    return statement
  }

  return {
    database,
    folder,
    all: <Row>(sql: string, ...values: Value[]) => prepared(sql).all(...values) as Row[],
    one: <Row>(sql: string, ...values: Value[]) => prepared(sql).get(...values) as Row | undefined,
    run: (sql: string, ...values: Value[]) => prepared(sql).run(...values).changes,
    insert(table: string, row: Record<string, Value>) {
      const columns = Object.keys(row)
      const marks = columns.map(() => '?')
      prepared(`INSERT INTO ${table} (${columns}) VALUES (${marks})`).run(...Object.values(row))
    },
    /** Changes the given columns of one row. */
    update(table: string, id: string, changes: Record<string, Value | undefined>) {
      const given = Object.entries(changes).filter(
        (change): change is [string, Value] => change[1] !== undefined,
      )
      if (given.length === 0) return
      const columns = given.map(([column]) => `${column} = ?`)
      prepared(`UPDATE ${table} SET ${columns} WHERE id = ?`).run(...given.map(([, value]) => value), id)
    },
    transaction: <Result>(work: () => Result): Result => database.transaction(work)(),
    isOpen: () => database.open,
    close: () => database.close(),
  }
}
