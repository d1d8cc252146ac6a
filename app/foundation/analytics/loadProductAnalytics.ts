import type { AnalyticsVendors } from './analyticsVendors'
import { recordingOptions } from './recordingOptions'
import { usePrivacyMasking } from './usePrivacyMasking'

export const loadProductAnalytics: AnalyticsVendors['loadProductAnalytics'] = async (settings, filter) => {
  const { posthog } = await import('posthog-js')
  const { enabled: isMasked } = usePrivacyMasking()

  posthog.init(settings.apiKey, {
    api_host: settings.apiHost || 'https://eu.i.posthog.com',
    ui_host: settings.uiHost || null,
    person_profiles: 'identified_only',
    capture_pageview: 'history_change',
    capture_exceptions: true,
    before_send: filter,
    // Both send URLs without passing the filter.
    advanced_disable_feature_flags: true,
    capture_performance: { network_timing: false },
    // Autocapture ignores the masking classes.
    mask_all_text: isMasked,
    mask_all_element_attributes: isMasked,
    session_recording: recordingOptions(isMasked),
    // Otherwise the project's settings decide, and messages name addresses and people's texts.
    enable_recording_console_log: isMasked ? false : undefined,
  })

  return {
    capture: (event, properties) => posthog.capture(event, properties),
    identify: (uid, set, setOnce) => posthog.identify(uid, set, setOnce),
    reset: () => posthog.reset(),
    identifiedUid: () => String(posthog.get_property('$user_id') ?? ''),
  }
}
