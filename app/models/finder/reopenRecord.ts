import { parseJsonOr } from '../catalogue/modelOptions'

const REOPEN_WINDOW_MS = 60_000

/** Whether the stored record says that the finder was open on this path a moment ago. */
export function shouldReopenFinder(record: string | null, currentPath: string, now: number): boolean {
  const { path, at } = (parseJsonOr(record ?? '') ?? {}) as { path?: unknown; at?: unknown }
  if (typeof path !== 'string' || typeof at !== 'number') return false
  return trimSlashes(path) === trimSlashes(currentPath) && now >= at && now - at <= REOPEN_WINDOW_MS
}

function trimSlashes(path: string): string {
  return path.replace(/\/+$/, '')
}
