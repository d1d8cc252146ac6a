import { translate } from '@/foundation/i18n/i18n'
import { announce } from '../status/announce'
import { useHapticToast } from '../toast/useHapticToast'

/** Copies a text and announces the result. Returns false if the browser refuses. */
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
