import { translate } from '../shell/foundation/i18n'
import { useHapticToast } from './useHapticToast'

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
