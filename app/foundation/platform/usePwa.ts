import { findService } from '../runtime/services'

interface PwaService {
  /** It runs as an installed application now. */
  readonly isPWAInstalled: boolean
  /** It is installed here, though perhaps open in a tab. */
  readonly isInstalled: boolean
  /** The browser offers to install it. */
  readonly showInstallPrompt: boolean
  readonly swActivated: boolean
  readonly registrationError: boolean
  readonly offlineReady: boolean
  /** A newer version waits. */
  readonly needRefresh: boolean
  install(): Promise<'accepted' | 'dismissed' | undefined>
  cancelInstall(): void
  /** Starts the waiting version, which loads the page anew. */
  updateServiceWorker(): Promise<void>
  cancelPrompt(): void
  getSWRegistration(): ServiceWorkerRegistration | undefined
}

declare module '../runtime/services' {
  interface AppServices {
    $pwa: PwaService
  }
}

/** The application as one that can be installed from the browser. */
export const usePwa = () => findService('$pwa')
