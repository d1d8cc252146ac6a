import { hasText, translate } from '@/foundation/i18n/i18n'

/** A readable message for an error. Known error codes are translated. */
export function explanationOf(error: unknown): string | null {
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown }
  const key = [code, message].map((name) => `api.${name}`).find(hasText)
  if (key) return translate(key)
  // Unknown codes aren't shown.
  return typeof message === 'string' && !/^[\w.-]*$/.test(message) ? message : null
}

export const errorText = (error: unknown) => explanationOf(error) ?? translate('something-went-wrong')
