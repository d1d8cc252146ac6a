import { mayHaveWorked } from '@api/ClientError'
import { translate } from '@/foundation/i18n/i18n'
import { SupportDeskError } from './createSupportDesk'

const TEXT_KEYS = {
  SUPPORT_UNAVAILABLE: 'support-ticket-error-unavailable',
  SUPPORT_SEND_FAILED: 'support-ticket-error-send',
  SUPPORT_READ_FAILED: 'support-ticket-error-read',
}

export function supportErrorText(error: unknown) {
  if (!navigator.onLine) return translate('support-ticket-error-offline')
  if (!(error instanceof SupportDeskError)) return translate('something-went-wrong')
  if (error.code === 'SUPPORT_SEND_FAILED' && mayHaveWorked(error))
    return translate('support-ticket-error-unsure')
  return translate(error.status === 404 ? 'api.TICKET_NOT_FOUND' : TEXT_KEYS[error.code])
}
