import { operation } from '../operation'
import { starBalance, usage } from '../recordSchemas'

/** Served by the financial endpoint. */
export const usageOperations = {
  getActive: operation(starBalance)('GET', '/usage/active', () => ({})),
  getUsage: operation(usage)('GET', '/usage', (query: { fromDate?: string; toDate?: string }) => ({
    query: { ...query },
  })),
}
