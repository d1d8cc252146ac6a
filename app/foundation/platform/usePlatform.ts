import { phoneShell } from './phoneShell'
import { usePwa } from './usePwa'

/** The desktop shell adds itself to the user agent. */
const isElectron = typeof window !== 'undefined' && navigator.userAgent.toLowerCase().includes('electron')

/** Where the application runs: browser tab, installed web app, phone shell or desktop shell. */
export function usePlatform() {
  const nativePlatform = phoneShell()?.platform ?? 'web'
  const isCapacitor = nativePlatform !== 'web'
  const isInstalledPWA = usePwa()?.isPWAInstalled ?? false
  return {
    isElectron,
    isCapacitor,
    isInstalledPWA,
    isAppShell: isElectron || isCapacitor || isInstalledPWA,
    isNativeShell: isElectron || isCapacitor,
    nativePlatform,
    isAndroidShell: nativePlatform === 'android',
    isIosShell: nativePlatform === 'ios',
  }
}
