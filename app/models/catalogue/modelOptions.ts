import type { ModelEntry } from '@api/records'

export function parseJsonOr(text: string, fallback: unknown = {}): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return fallback
  }
}

/** The settings behind an option name; null when missing or broken. */
export function readModelOption(
  model: Pick<ModelEntry, 'options'> | null | undefined,
  name: string,
): Record<string, unknown> | null {
  const text = model?.options?.find((option) => option.name === name)?.value
  const value = text ? parseJsonOr(text, null) : null
  return typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : null
}
