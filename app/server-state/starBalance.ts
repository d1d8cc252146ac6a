import type { StarBalance } from '../../api/records'
import { useService } from '../shell/foundation/services'
import { userPart } from './queryKeyParts'
import { type ReactiveFlag, usePrivateQuery } from './usePrivateQuery'

/** How many stars the person has left. */
export function useActiveBalanceQuery(enabled?: ReactiveFlag) {
  const financial = useService('$financial')
  return usePrivateQuery<StarBalance>({ enabled }, (uid) => ({
    queryKey: ['subscription', userPart(uid), 'active'],
    read: (_, call) => financial.getActive(call),
    store: 'subscription',
  }))
}
