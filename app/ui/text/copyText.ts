import { translate } from '@/foundation/i18n/i18n'
import { useHapticToast } from '../toast/useHapticToast'

/** False when the browser doesn't let us; the person is told. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    void useHapticToast().toast.error(translate('something-went-wrong'))
    return false
  }
}
