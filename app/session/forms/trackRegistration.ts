import { readCampaign } from '@/foundation/analytics/campaign'
import { useMarketingTracking } from '@/foundation/analytics/useMarketingTracking'

/** Tells the marketing tags of a sign-up by e-mail, and which campaign led to it. */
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
