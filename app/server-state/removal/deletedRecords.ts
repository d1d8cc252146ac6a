import type { QueryClient } from '@tanstack/vue-query'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'

/** Ids of a kind are never reused, so late events and responses about a deleted record can be ignored. */
export const deletedRecordsOf = memoizeByObject((_: QueryClient) => ({
  brains: new Set<string>(),
  conversations: new Set<string>(),
  entries: new Set<string>(),
  folders: new Set<string>(),
  messages: new Set<string>(),
}))
