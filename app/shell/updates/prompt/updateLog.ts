/*
 * Keeps a bounded, reactive list of diagnostic lines in memory. `useUpdateLog` binds a scope to
 * one shared log, so lines of all scopes land in the same list in the order they were recorded.
 * Details of any type are reduced to short text on entry, so the list doesn't hold on to the
 * objects passed in.
 */
import { shallowRef } from 'vue'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'
import { singleton } from '@/foundation/runtime/singleton'

export interface UpdateLogEntry {
  id: number
  at: number
  scope: 'android' | 'desktop'
  level: 'info' | 'good' | 'warn' | 'bad'
  label: string
  detail?: string
}

const MAX_ENTRIES = 200
const MAX_DETAIL_LENGTH = 240

const useSharedLog = () =>
  singleton('update-debug', () => createUpdateLog(Boolean(runtimeConfig().UPDATE_DEBUG)))

/** Diagnostic lines for the debug overlay; nothing is recorded without `UPDATE_DEBUG`. */
export function useUpdateLog(scope: UpdateLogEntry['scope']) {
  const log = useSharedLog()
  return {
    ...log,
    // Replaces the four-argument `record` from the spread; `events` and `clear` stay shared, so
    // clearing empties every scope.
    record: (level: UpdateLogEntry['level'], label: string, detail?: unknown) =>
      log.record(scope, level, label, detail),
  }
}

export function createUpdateLog(enabled: boolean) {
  const events = shallowRef<UpdateLogEntry[]>([])
  let lastId = 0

  function record(
    scope: UpdateLogEntry['scope'],
    level: UpdateLogEntry['level'],
    label: string,
    detail?: unknown,
  ) {
    if (!enabled) return
    const entry = { id: ++lastId, at: Date.now(), scope, level, label, detail: formatUpdateLogDetail(detail) }
    // A shallow ref reacts only to a new array, so pushing would go unseen. The oldest lines drop
    // out beyond 200.
    events.value = [...events.value, entry].slice(-MAX_ENTRIES)
  }

  function clear() {
    events.value = []
  }

  return { events, record, clear }
}

function formatUpdateLogDetail(value: unknown): string | undefined {
  const text = textOf(value).trim()
  // Longer text keeps 239 characters plus the ellipsis, 240 in all.
  return text.length > MAX_DETAIL_LENGTH ? `${text.slice(0, MAX_DETAIL_LENGTH - 1)}…` : text || undefined
}

function textOf(value: unknown): string {
  if (value === undefined || value === null) return ''
  if (typeof value === 'string') return value
  if (value instanceof Error) return value.message || value.name
  try {
    // `JSON.stringify` gives undefined for a function, and throws for a circular object or a
    // bigint.
    return JSON.stringify(value) ?? String(value)
  } catch {
    return typeof value === 'object' ? Object.prototype.toString.call(value) : String(value)
  }
}
