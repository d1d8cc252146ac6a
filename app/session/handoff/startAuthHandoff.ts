import { translate } from '@/foundation/i18n/i18n'
import { desktopBridge } from '@/foundation/platform/desktopBridge'
import { phoneShell } from '@/foundation/platform/phoneShell'
import { usePlatform } from '@/foundation/platform/usePlatform'
import { tabStorage } from '@/foundation/preferences/storage'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { AuthControllerError } from '../requests/authErrors'

const HANDLED_ADDRESS_KEY = 'ombrix:handled-address'

/** Completes sign-ins that the system browser hands back to the desktop or phone shell. */
export const startAuthHandoff: StartStep = ({ router }) => {
  if (!usePlatform().isNativeShell) return
  const phone = phoneShell()
  const closeBrowser = () => phone?.browser.close().catch(() => {})

  async function handle(address: string | undefined) {
    // The same URL may arrive as launch URL, as deep link and after a reload.
    if (!address || tabStorage.read(HANDLED_ADDRESS_KEY) === address) return
    tabStorage.write(HANDLED_ADDRESS_KEY, address)
    try {
      const { completeHandoff } = await import('./shellHandoff')
      if ((await completeHandoff(address, router)) === 'ignored') return
      await closeBrowser()
      useHaptics().success()
    } catch (error) {
      tabStorage.write(HANDLED_ADDRESS_KEY, null)
      console.error('Auth handoff completion failed.', error)
      await closeBrowser()
      const { useHapticToast } = await import('@/ui/toast/useHapticToast')
      const isExpired = error instanceof AuthControllerError && error.code === 'HANDOFF_EXPIRED'
      useHapticToast().toast.error(translate(isExpired ? 'handoff.error-expired' : 'handoff.error-failed'))
    }
  }

  if (phone) {
    phone.app.getLaunchUrl().then(handle, () => {})
    phone.app.onUrlOpen(handle)
  } else {
    const { auth } = desktopBridge() ?? {}
    auth?.consumeLaunchUrl().then(handle, () => {})
    auth?.onDeepLink(handle)
  }
}
