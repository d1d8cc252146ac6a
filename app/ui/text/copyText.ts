import { translate } from '@/foundation/i18n/i18n'
import { announce } from '../status/announce'
import { useHapticToast } from '../toast/useHapticToast'

/** False when the browser doesn't let us. Screen readers say how it went. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    announce(translate('copied'))
    return true
  } catch {
    void useHapticToast().toast.error(translate('something-went-wrong'))
    return false
  }
}
