import { runtimeConfig } from '../runtime/runtimeConfig'

/** Classes that hide user content in session recordings. */
export function usePrivacyMasking() {
  const setting = runtimeConfig().POSTHOG_PRIVACY_MASKING
  const enabled = !['false', 'no', 'off', '0'].includes(String(setting).trim().toLowerCase())
  return {
    enabled,
    phMask: enabled ? 'ph-mask' : undefined,
    phNoCapture: enabled ? 'ph-no-capture' : undefined,
  }
}
