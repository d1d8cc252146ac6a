import type { UsageRecord } from '@api/records'
import type { Ref } from 'vue'
import { useLocale } from '@/foundation/i18n/i18n'
import { useService } from '@/foundation/runtime/services'
import { usePrivateQuery } from '../cache/usePrivateQuery'
import { userPart } from '../query-keys/queryKeyParts'

export function useUsageQuery(period: Readonly<Ref<{ fromDate: string; toDate: string }>>) {
  const financial = useService('$financial')
  const { code } = useLocale()
  return usePrivateQuery<{ usages?: UsageRecord[] }>({}, (uid) => {
    const dates = period.value
    return {
      queryKey: ['subscription', userPart(uid), 'usage', code.value, dates],
      follows: ['usage'],
      read: (_, call) => financial.getUsage(dates, call),
      keepsPreviousData: true,
    }
  })
}
