import { hasText, translate } from '@/foundation/i18n/i18n'

/** Why something failed, in words for people. The service names many failures by a code that we have words for. */
export function explanationOf(error: unknown): string | null {
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown }
  const key = [code, message].map((name) => `api.${name}`).find(hasText)
  if (key) return translate(key)
  // A code without words says nothing to anybody.
  return typeof message === 'string' && !/^[\w.-]*$/.test(message) ? message : null
}

export const errorText = (error: unknown) => explanationOf(error) ?? translate('something-went-wrong')
