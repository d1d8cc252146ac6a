/** Splits a growing list into runs. Unchanged runs stay the same arrays, so that rendering can skip them. */
export function toBatches<Item>(
  items: readonly Item[],
  size: number,
  before: readonly Item[][] = [],
): Item[][] {
  return Array.from({ length: Math.ceil(items.length / size) }, (_, index) => {
    const run = items.slice(index * size, (index + 1) * size)
    const known = before[index]
    return known?.length === run.length && known.every((item, at) => item === run[at]) ? known : run
  })
}
