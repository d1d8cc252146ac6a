import type { ModelEntry } from '@api/records'

/** Filters out invalid records, so that one bad record doesn't break the catalogue. */
export function readCatalogue(data: unknown): ModelEntry[] {
  if (!Array.isArray(data)) throw new Error('MALFORMED_CATALOGUE')
  return (data as ModelEntry[])
    .filter((model) => isNamed(model) && typeof model.id === 'string')
    .map((model) => ({
      ...model,
      displayName: textOf(model.displayName) ?? model.name,
      company: textOf(model.company),
      tags: namedOf(model.tags),
      options: namedOf(model.options),
      attachmentConstraints: Array.isArray(model.attachmentConstraints?.allowedMimeTypes)
        ? model.attachmentConstraints
        : null,
    }))
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined)
const isNamed = (record: { name?: unknown } | null) => !!textOf(record?.name)
const namedOf = <Item extends { name: string }>(list?: Item[]) =>
  Array.isArray(list) ? list.filter(isNamed) : []
