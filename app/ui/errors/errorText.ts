import { hasText, translate } from '@/foundation/i18n/i18n'

/** A readable message for an error. Known error codes are translated. Empty for an aborted call. */
export function explanationOf(error: unknown): string | null {
  const { name, code, message } = (error ?? {}) as Record<'name' | 'code' | 'message', unknown>
  if (name === 'AbortError') return ''
  const key = [code, message].map((name) => `api.${name}`).find(hasText)
  if (key) return translate(key)
  // Unknown codes aren't shown.
  return typeof message === 'string' && !/^[\w.-]*$/.test(message) ? message : null
}

export const errorText = (error: unknown) => explanationOf(error) ?? translate('something-went-wrong')
