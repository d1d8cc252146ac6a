import { runtimeConfig } from '../runtime/runtimeConfig'

export function useDistributionChannel() {
  const channel = String(runtimeConfig().DISTRIBUTION_CHANNEL || 'direct')
  return { channel, isLocalAppStore: channel === 'bazaar' || channel === 'myket' }
}
