import type { SupportFeature } from './supportFeature'

const STARTING_MS = 3000

/**
 * Plays a support service that isn't there, as long as the address asks for it:
 * `?support=starting` loads slowly, `?support=blocked` never, `?support=off` is switched off.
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
