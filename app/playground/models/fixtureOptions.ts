import type { ModelOption } from '@api/records'

/** A model's options as the service sends them. A string is stored as it is, anything else as JSON. */
export function fixtureOptions(modelName: string, values: Record<string, unknown>): ModelOption[] {
  return Object.entries(values)
    .filter(([, value]) => value !== undefined)
    .map(([name, value], index) => ({
      id: `${modelName}-${index}`,
      name,
      value: typeof value === 'string' ? value : JSON.stringify(value),
      createdAt: '',
      updatedAt: '',
    }))
}
