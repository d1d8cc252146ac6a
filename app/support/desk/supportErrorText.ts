import { translate } from '@/foundation/i18n/i18n'
import { classifySendError } from '@/server-state/sending/sendFailure'
import { SupportDeskError } from './createSupportDesk'

const TEXT_KEYS = {
  SUPPORT_UNAVAILABLE: 'support-ticket-error-unavailable',
  SUPPORT_SEND_FAILED: 'support-ticket-error-send',
  SUPPORT_READ_FAILED: 'support-ticket-error-read',
}

export function supportErrorText(error: unknown) {
  const isDeskError = error instanceof SupportDeskError
  // Also offline: the connection may have been lost after the message had arrived.
  if (
    isDeskError &&
    error.code === 'SUPPORT_SEND_FAILED' &&
    classifySendError(error.cause).kind === 'unknown'
  )
    return translate('support-ticket-error-unsure')
  if (!navigator.onLine) return translate('support-ticket-error-offline')
  if (!isDeskError) return translate('something-went-wrong')
  return translate(error.status === 404 ? 'api.TICKET_NOT_FOUND' : TEXT_KEYS[error.code])
}
