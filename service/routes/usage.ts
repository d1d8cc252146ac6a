import { operations } from '../../api/operations'
import type { UsageRecord } from '../../api/records'
import { localeOf } from '../locales'
import { modelTitle } from '../models'
import { route } from '../route'

const MONTHLY_STARS = 3000
const EXTRA_STARS = 250

export const routes = [
  route(operations.getActive, ({ store, user }) => {
    const month = new Date().toISOString().slice(0, 7)
    const { used } = store.one<{ used: number }>(
      'SELECT coalesce(sum(usedStars), 0) AS used FROM usages WHERE userId = ? AND createdAt >= ?',
      user.uid,
      month,
    )!
    // The month's own stars go first.
    const extraStars = Math.max(EXTRA_STARS - Math.max(used - MONTHLY_STARS, 0), 0)
    const availableStars = Math.max(MONTHLY_STARS - used, 0) + extraStars
    return { initialStars: MONTHLY_STARS, availableStars, extraStars }
  }),
  route(operations.getUsage, ({ store, user, query, request }) => {
    const records = store.all<UsageRecord>(
      `SELECT id, featureName, usedStars, createdAt FROM usages
       WHERE userId = ? AND createdAt BETWEEN ? AND ? ORDER BY createdAt DESC`,
      user.uid,
      query.fromDate ?? '',
      query.toDate ?? '9999',
    )
    const locale = localeOf(request)
    return {
      usages: records.map(({ featureName, ...record }) => ({
        ...record,
        featureName: featureName && modelTitle(featureName, locale),
      })),
    }
  }),
]
