import { hasText, translate } from '@/foundation/i18n/i18n'

/** A readable message for an error. Known error codes are translated. Empty for an aborted call. */
export function explanationOf(error: unknown): string | null {
  const { name, code, message } = (error ?? {}) as Record<'name' | 'code' | 'message', unknown>
  if (name === 'AbortError') return ''
  const known = [code, message].find(isKnown)
  if (known) return translate(`api.${known}`)
  // Unknown codes aren't shown.
  return typeof message === 'string' && !/^[\w.-]*$/.test(message) ? message : null
}

export const errorText = (error: unknown) => explanationOf(error) ?? translate('something-went-wrong')

/** What to store of an error: `errorText({ message })` translates it when it is shown. */
export function untranslatedMessage(error: unknown): string | undefined {
  const { code, message } = (error ?? {}) as { code?: string; message?: string }
  return isKnown(code) ? code : message
}

const isKnown = (name: unknown) => hasText(`api.${name}`)
