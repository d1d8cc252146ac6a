import type { RouteLocationNormalized } from 'vue-router'
import type { AppError } from '@/foundation/navigation/appError'

/** Why an address has no page: no route matches, or the route's own validation refuses it. */
export function pageError(to: RouteLocationNormalized): AppError | undefined {
  const verdict = to.name === 'missing' ? false : (to.meta.validate?.(to) ?? true)
  if (verdict === true) return undefined
  return { statusCode: 404, message: `Page not found: ${to.fullPath}`, ...(verdict || {}) }
}
