import { desktopBridge } from '../shell/foundation/desktopBridge'
import { translate } from '../shell/foundation/i18n'
import { phoneShell } from '../shell/foundation/phoneShell'
import type { StartStep } from '../shell/foundation/StartStep'
import { tabStorage } from '../shell/foundation/storage'
import { useHaptics } from '../shell/foundation/useHaptics'
import { usePlatform } from '../shell/foundation/usePlatform'

const HANDLED_ADDRESS_KEY = 'ombrix:handled-address'

/** Completes a sign-in that the system browser sends back to the desktop or phone shell. */
export const startAuthHandoff: StartStep = ({ router }) => {
  if (!usePlatform().isNativeShell) return
  const phone = phoneShell()
  const closeBrowser = () => phone?.browser.close().catch(() => {})

  async function handle(address: string | undefined) {
    // The same address may come both as the launch address and as a deep link, and again after a reload.
    if (!address || tabStorage.read(HANDLED_ADDRESS_KEY) === address) return
    tabStorage.write(HANDLED_ADDRESS_KEY, address)
    try {
      const { completeHandoff } = await import('./handoff/shellHandoff')
      if ((await completeHandoff(address, router)) === 'ignored') return
      await closeBrowser()
      useHaptics().success()
    } catch (error) {
      tabStorage.write(HANDLED_ADDRESS_KEY, null)
      console.error('Auth handoff completion failed.', error)
      await closeBrowser()
      const { useHapticToast } = await import('../ui/useHapticToast')
      useHapticToast().toast.error(translate('handoff.error-failed'))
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
