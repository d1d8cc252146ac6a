import type { SupportFeature } from './supportFeature'

const STARTING_MS = 3000

/**
 * Simulates an unavailable support service: `?support=starting` loads slowly, `?support=blocked` never,
 * `?support=off` is disabled.
 */
export function withPlayedOutage(feature: SupportFeature): SupportFeature {
  const readyAt = Date.now() + STARTING_MS
  return {
    ...feature,
    unavailableReason() {
      const played = new URLSearchParams(location.search).get('support')
      if (played === 'blocked' || (played === 'starting' && Date.now() < readyAt)) return 'starting'
      return played === 'off' ? 'disabled' : feature.unavailableReason()
    },
  }
}
