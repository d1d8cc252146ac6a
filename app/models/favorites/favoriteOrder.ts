import type { FavoriteModels } from '@api/records'

export const favoriteNamesFromPayload = (models: FavoriteModels['models']) =>
  [...models].sort((a, b) => a.index - b.index).map(({ modelName }) => modelName)

export const favoritePayloadFromNames = (names: readonly string[]): FavoriteModels['models'] =>
  names.map((modelName, index) => ({ modelName, index }))

/** Reorders the items with the given keys among their positions. The others stay in place. */
export function reorderByKeys<Item extends {}>(
  items: readonly Item[],
  keys: readonly string[],
  keyOf: (item: Item) => string,
) {
  const byKey = new Map(items.map((item) => [keyOf(item), item]))
  const moved = keys.flatMap((key) => byKey.get(key) ?? [])
  const isMoved = new Set(moved)
  return items.map((item) => (isMoved.has(item) ? moved.shift()! : item))
}
