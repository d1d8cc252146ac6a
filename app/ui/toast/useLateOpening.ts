import { onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useHapticToast } from './useHapticToast'

/**
 * Opens what a slow request has made. If the component is gone or `isAwaited` is false, the user has gone on
 * to something else, and gets a toast with a button instead. Returns true if it was opened.
 */
export function useLateOpening() {
  const { toast } = useHapticToast()
  let isHere = true
  onScopeDispose(() => {
    isHere = false
  })

  return (open: () => unknown, message: string, isAwaited = true) => {
    const opens = isHere && isAwaited
    if (opens) void open()
    else void toast.success(message, { action: { label: translate('open'), onClick: open } })
    return opens
  }
}
