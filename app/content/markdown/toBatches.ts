/**
 * Cuts a list that grows at its end into runs. A run that holds what it held before stays the same array, so that
 * drawing can pass over it in one step.
 */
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
