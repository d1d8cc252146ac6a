import type { RouteLocationNormalized } from 'vue-router'
import type { AppError } from '@/foundation/navigation/appError'

/** The error for URLs without a route, or rejected by the route's `validate`. */
export function pageError(to: RouteLocationNormalized): AppError | undefined {
  const verdict = to.name === 'missing' ? false : (to.meta.validate?.(to) ?? true)
  if (verdict === true) return undefined
  return { statusCode: 404, message: `Page not found: ${to.fullPath}`, ...(verdict || {}) }
}
