import { reactive } from 'vue'
import { untilLoaded } from '../loading/untilLoaded'
import type { StartStep } from '../runtime/StartStep'
import { provideService } from '../runtime/services'
import { cacheLoadedAssets } from './cacheLoadedAssets'

/** Chromium's way to ask whether the application shall be installed. */
interface InstallPrompt extends Event {
  prompt(): Promise<void>
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>
}

const REGISTER_AFTER_MS = 10_000

export const startPwa: StartStep = () => {
  const standalone = matchMedia('(display-mode: standalone)')
  const runsInstalled = () =>
    standalone.matches || (navigator as { standalone?: boolean }).standalone === true
  let installPrompt: InstallPrompt | undefined
  let registration: ServiceWorkerRegistration | undefined
  let startWaitingVersion: (() => Promise<void>) | undefined

  const pwa = reactive({
    isPWAInstalled: runsInstalled(),
    isInstalled: runsInstalled(),
    showInstallPrompt: false,
    swActivated: false,
    registrationError: false,
    offlineReady: false,
    needRefresh: false,
    async install() {
      const asked = installPrompt
      installPrompt = undefined
      pwa.showInstallPrompt = false
      await asked?.prompt()
      return (await asked?.userChoice)?.outcome
    },
    cancelInstall() {
      pwa.showInstallPrompt = false
    },
    updateServiceWorker: async () => startWaitingVersion?.(),
    cancelPrompt() {
      pwa.needRefresh = false
      pwa.offlineReady = false
    },
    getSWRegistration: () => registration,
  })
  provideService('$pwa', pwa)

  standalone.addEventListener('change', () => {
    pwa.isPWAInstalled = runsInstalled()
  })
  window.addEventListener('beforeinstallprompt', (event) => {
    event.preventDefault()
    installPrompt = event as InstallPrompt
    pwa.showInstallPrompt = true
  })
  window.addEventListener('appinstalled', () => {
    pwa.isInstalled = true
    pwa.showInstallPrompt = false
  })

  async function register() {
    const { registerSW } = await untilLoaded(() => import('virtual:pwa-register'))
    cacheLoadedAssets().catch(console.warn)
    startWaitingVersion = registerSW({
      immediate: true,
      onNeedRefresh() {
        pwa.needRefresh = true
      },
      onOfflineReady() {
        pwa.offlineReady = true
      },
      onRegisteredSW(_, registered) {
        registration = registered
        pwa.swActivated = registered?.active?.state === 'activated'
      },
      onRegisterError() {
        pwa.registrationError = true
      },
    })
  }
  if (__DOUBLES__)
    startWaitingVersion = window.registerWorkerDouble?.(() => {
      pwa.needRefresh = true
    })
  // Nobody waits for it, and it must not take the line from the first page.
  if (!__DOUBLES__ && 'serviceWorker' in navigator) setTimeout(() => void register(), REGISTER_AFTER_MS)
}
