import type { QueryClient } from '@tanstack/vue-query'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'

/** Ids are never reused, so late events and responses about a deleted record can be ignored. */
export const deletedRecordsOf = memoizeByObject((_: QueryClient) => new Set<string>())
