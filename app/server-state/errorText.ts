import { hasText, translate } from '../shell/foundation/i18n'

/** What to tell people about a failure: the service names many by a code that we have words for. */
export function errorText(error: unknown): string {
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown }
  const key = [code, message].map((name) => `api.${name}`).find(hasText)
  if (key) return translate(key)
  return typeof message === 'string' && message ? message : translate('something-went-wrong')
}
