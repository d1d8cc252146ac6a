import type { Store } from './store'

/** Small records that each person has at most once. */
export function readSetting<Value>(store: Store, uid: string, name: string): Value | undefined {
  const row = store.one<{ value: string }>('SELECT value FROM settings WHERE uid = ? AND name = ?', uid, name)
  return row && JSON.parse(row.value)
}

export function writeSetting(store: Store, uid: string, name: string, value: unknown) {
  store.run('INSERT OR REPLACE INTO settings VALUES (?, ?, ?)', uid, name, JSON.stringify(value))
}
