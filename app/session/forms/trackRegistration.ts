import { readCampaign } from '@/foundation/analytics/campaign'
import { useMarketingTracking } from '@/foundation/analytics/useMarketingTracking'

/** Reports an e-mail sign-up and its campaign to the marketing tags. */
export function trackRegistration(userId: string | undefined) {
  const params = { via: 'email', ...readCampaign() }
  useMarketingTracking().trackGtagAndMeta({
    gtag: { event: 'ombrix_register', params },
    meta: {
      event: 'CompleteRegistration',
      params,
      trackOptions: userId ? { eventID: `reg_${userId}` } : undefined,
    },
  })
}
