import { operation } from '../operation'
import type { StarBalance, UsageRecord } from '../records'

/** Served by the financial endpoint. */
export const usageOperations = {
  getActive: operation<StarBalance>()('GET', '/usage/active', () => ({})),
  getUsage: operation<{ usages: UsageRecord[] }>()(
    'GET',
    '/usage',
    (query: { fromDate?: string; toDate?: string }) => ({ query: { ...query } }),
  ),
}
