import { findService } from '../runtime/services'

interface PwaService {
  /** Running as an installed app. */
  readonly isPWAInstalled: boolean
  /** Installed on this device, though perhaps open in a tab. */
  readonly isInstalled: boolean
  /** The browser allows an install prompt. */
  readonly showInstallPrompt: boolean
  readonly swActivated: boolean
  readonly registrationError: boolean
  readonly offlineReady: boolean
  /** A newer service worker is waiting. */
  readonly needRefresh: boolean
  install(): Promise<'accepted' | 'dismissed' | undefined>
  cancelInstall(): void
  /** Activates the waiting version and reloads the page. */
  updateServiceWorker(): Promise<void>
  cancelPrompt(): void
  getSWRegistration(): ServiceWorkerRegistration | undefined
}

declare module '../runtime/services' {
  interface AppServices {
    $pwa: PwaService
  }
}

/** Installation and updates of the web app. */
export const usePwa = () => findService('$pwa')
