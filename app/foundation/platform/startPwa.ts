import { reactive } from 'vue'
import type { StartStep } from '../runtime/StartStep'
import { provideService } from '../runtime/services'
import { cacheLoadedAssets } from './cacheLoadedAssets'
import { followReleases, startWaitingWorker } from './followReleases'

/** Chromium's `beforeinstallprompt` event. */
interface InstallPrompt extends Event {
  prompt(): Promise<void>
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>
}

declare global {
  interface Navigator {
    /** Opened from the home screen of an iPhone or iPad. Other devices don't have it. */
    readonly standalone?: boolean
  }
}

const REGISTER_AFTER_MS = 10_000

export const startPwa: StartStep = () => {
  const standalone = matchMedia('(display-mode: standalone)')
  const runsInstalled = () => standalone.matches || navigator.standalone === true
  let installPrompt: InstallPrompt | undefined
  let registration: ServiceWorkerRegistration | undefined
  let updateDouble: (() => Promise<void>) | undefined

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
    async updateServiceWorker() {
      if (updateDouble) return updateDouble()
      // Another window may have activated it already.
      if (registration?.waiting) await startWaitingWorker(registration.waiting)
      location.reload()
    },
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
    cacheLoadedAssets().catch(console.warn)
    try {
      registration = await navigator.serviceWorker.register('/sw.js')
    } catch (error) {
      console.warn(error)
      pwa.registrationError = true
      return
    }
    const isFirst = !registration.active
    await navigator.serviceWorker.ready
    pwa.swActivated = true
    pwa.offlineReady = isFirst
    await followReleases(registration, () => {
      pwa.needRefresh = true
    })
  }
  if (__DOUBLES__)
    updateDouble = window.registerWorkerDouble?.(() => {
      pwa.needRefresh = true
    })
  // `cacheLoadedAssets` reads the list later. Late modules stand in it twice, and browsers keep only 250 entries.
  performance.setResourceTimingBufferSize(1000)
  // Delayed, so that it doesn't slow down the first page.
  if (!__DOUBLES__ && 'serviceWorker' in navigator) setTimeout(() => void register(), REGISTER_AFTER_MS)
}
