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

function authErrorText({ code, status = 0 }: AuthControllerError) {
  const key = [code.toLowerCase().replaceAll('_', '-'), status]
    .map((name) => `auth-error.${name}`)
    .find((name) => hasText(name))
  if (key) return translate(key)
  if (/^CAPTCHA_(LOAD|NETWORK)/.test(code)) return translate('auth-error.bot-check-blocked')
  if (code.startsWith('CAPTCHA_')) return translate('auth-error.bot-check-failed')
  return translate(status >= 500 ? 'auth-error.no-answer' : 'auth-error.unknown')
}

/** Aborted requests show no toast. */
const isOwnDoing = ({ cause }: AuthControllerError) =>
  cause instanceof Error &&
  (cause.name === 'AbortError' ||
    ('reason' in cause && (cause.reason === 'unmounted' || cause.reason === 'superseded')))
