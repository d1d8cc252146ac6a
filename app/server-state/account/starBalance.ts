import { starBalance } from '@api/recordSchemas'
import type { StarBalance } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { type ReactiveFlag, usePrivateQuery } from '../cache/usePrivateQuery'
import { userPart } from '../query-keys/queryKeyParts'

/** How many stars the person has left. */
export function useActiveBalanceQuery(enabled?: ReactiveFlag) {
  const financial = useService('$financial')
  return usePrivateQuery<StarBalance>({ enabled }, (uid) => ({
    queryKey: ['subscription', userPart(uid), 'active'],
    follows: ['usage'],
    read: (_, call) => financial.getActive(call),
    store: { in: 'subscription', as: starBalance },
  }))
}
