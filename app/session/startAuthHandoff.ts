import { desktopBridge } from '../shell/foundation/desktopBridge'
import { translate } from '../shell/foundation/i18n'
import { phoneShell } from '../shell/foundation/phoneShell'
import type { StartStep } from '../shell/foundation/StartStep'
import { useHaptics } from '../shell/foundation/useHaptics'
import { usePlatform } from '../shell/foundation/usePlatform'

/** Completes a sign-in that the system browser sends back to the desktop or phone shell. */
export const startAuthHandoff: StartStep = ({ router }) => {
  if (!usePlatform().isNativeShell) return
  const phone = phoneShell()
  const closeBrowser = () => phone?.browser.close().catch(() => {})
  const handled = new Set<string>()

  async function handle(address: string | undefined) {
    // The same address may come both as the launch address and as a deep link.
    if (!address || handled.has(address)) return
    handled.add(address)
    try {
      const { completeHandoff } = await import('./handoff/shellHandoff')
      if ((await completeHandoff(address, router)) === 'ignored') return
      await closeBrowser()
      useHaptics().success()
    } catch (error) {
      handled.delete(address)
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
