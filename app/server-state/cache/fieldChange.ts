/** Sets some fields. `revert` restores them, except those that somebody else has changed since. */
export function fieldChange<Row extends object>(fields: Partial<Row>, previous: Row | undefined) {
  const names = Object.keys(fields) as (keyof Row)[]
  return {
    apply: (row: Row): Row => ({ ...row, ...fields }),
    revert(row: Row): Row {
      const reverted = { ...row }
      for (const name of names) {
        if (previous && row[name] === fields[name]) reverted[name] = previous[name]
      }
      return reverted
    },
  }
}
