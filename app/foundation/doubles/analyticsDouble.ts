import type { RuntimeConfig } from '../runtime/runtimeConfig'
import { recordCall } from './callRecord'

const PERSON_KEY = 'play-analytics-person'

/** Enables all analytics services, and records calls instead of sending them. */
export function installAnalyticsDouble(settings: RuntimeConfig['public']) {
  settings.scripts = {
    posthog: { apiKey: 'project-key' },
    googleAnalytics: { id: 'measurement-id' },
    gtm: { id: 'container-id' },
    meta: { id: 'pixel-id' },
  }
  window.analyticsDouble = {
    async loadProductAnalytics(_, filter) {
      recordCall('analytics.load')
      return {
        capture(event, properties) {
          const sent = filter({ event, properties: { $current_url: location.href, ...properties } })
          if (sent) recordCall('analytics.capture', sent.event, sent.properties)
        },
        identify(uid, set, setOnce) {
          recordCall('analytics.identify', uid, set, setOnce)
          localStorage.setItem(PERSON_KEY, uid)
        },
        reset() {
          recordCall('analytics.reset')
          localStorage.removeItem(PERSON_KEY)
        },
        identifiedUid: () => localStorage.getItem(PERSON_KEY) ?? '',
      }
    },
    async loadTag(name, id) {
      recordCall(`${name}.load`, id)
      return (...command) => recordCall(name, ...command)
    },
  }
}
