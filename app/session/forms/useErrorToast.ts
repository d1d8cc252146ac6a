import { type Ref, watch } from 'vue'
import { hasText, translate } from '@/foundation/i18n/i18n'
import { explanationOf } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import type { AuthControllerError } from '../requests/authErrors'

export function useErrorToast(error: Readonly<Ref<AuthControllerError | undefined>>) {
  watch(error, (failure) => {
    if (failure && !isOwnDoing(failure)) void showErrorToast(authErrorText(failure))
  })
}

export const showErrorToast = (text: string) => useHapticToast().toast.error(text)

/** Codes of the auth package whose texts have other names. */
const TEXT_NAMES: Record<string, string> = {
  MISSING_RESPONSE: 'bot-check-failed',
  USER_ALREADY_EXISTS: 'sign-up-refused',
  USER_ALREADY_EXISTS_USE_ANOTHER_EMAIL: 'sign-up-refused',
  VALIDATION_ERROR: 'invalid-email',
  VERIFICATION_FAILED: 'bot-check-failed',
}

export function authErrorText(error: AuthControllerError) {
  const { code, status = 0, cause } = error
  // A status alone may come from something before the service, such as a firewall.
  const hasReason = (cause as Partial<AuthControllerError> | undefined)?.code === code
  const names = [TEXT_NAMES[code] ?? code.toLowerCase().replaceAll('_', '-')]
  if (!hasReason || status === 429) names.push(String(status))
  const key = names.map((name) => `auth-error.${name}`).find(hasText)
  if (key) return translate(key)
  if (/^CAPTCHA_(LOAD|NETWORK)/.test(code))
    return translate(navigator.onLine ? 'auth-error.bot-check-blocked' : 'api.network')
  if (code.startsWith('CAPTCHA_')) return translate('auth-error.bot-check-failed')
  if (status >= 500) return translate('auth-error.no-answer')
  return (hasReason && explanationOf(error)) || translate('auth-error.unknown')
}

/** Aborted requests show no toast. */
const isOwnDoing = ({ cause }: AuthControllerError) =>
  cause instanceof Error &&
  (cause.name === 'AbortError' ||
    ('reason' in cause && (cause.reason === 'unmounted' || cause.reason === 'superseded')))
