import { translate } from '@/foundation/i18n/i18n'

const newest = new Map<string, symbol>()

/**
 * A toast's "Try again" for a change that is about to be sent. It does nothing once the same `subject` has been changed
 * again, since it would bring the older value back.
 */
export function retryAction(subject: string, send: () => unknown) {
  const change = Symbol()
  newest.set(subject, change)
  const onClick = () => newest.get(subject) === change && send()
  return { action: { label: translate('retry'), onClick } }
}
