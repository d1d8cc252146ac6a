import { type Ref, watch } from 'vue'
import { hasText, translate } from '@/foundation/i18n/i18n'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import type { AuthControllerError } from './authErrors'

export function useErrorToast(error: Readonly<Ref<AuthControllerError | undefined>>) {
  watch(error, (failure) => {
    if (failure && !isOwnDoing(failure)) void showError(authErrorText(failure))
  })
}

export const showError = (text: string) => useHapticToast().toast.error(text)

function authErrorText({ code, status = 0, message }: AuthControllerError) {
  const key = `auth-error.${code.toLowerCase().replaceAll('_', '-')}`
  if (hasText(key)) return translate(key)
  if (code === 'CAPTCHA_NETWORK_ERROR' || status >= 500) return translate('auth-error.service-unreachable')
  if (code.startsWith('CAPTCHA_')) return translate('auth-error.bot-check-failed')
  return message || translate('auth-error.unknown')
}

/** Aborted requests show no toast. */
const isOwnDoing = ({ cause }: AuthControllerError) =>
  cause instanceof Error &&
  (cause.name === 'AbortError' ||
    ('reason' in cause && (cause.reason === 'unmounted' || cause.reason === 'superseded')))
