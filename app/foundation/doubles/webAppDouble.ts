import { recordedCall } from './callRecord'
import { startOption } from './startOptions'

/** Simulates the installed web app. With `?update=`, a newer service worker is waiting. */
export function installWebAppDouble() {
  Object.defineProperty(navigator, 'standalone', { value: true, configurable: true })
  window.registerWorkerDouble = (onNeedRefresh) => {
    if (startOption('update')) onNeedRefresh()
    return recordedCall('updateServiceWorker', () => {
      const address = new URL(location.href)
      address.searchParams.set('update', '')
      history.replaceState(history.state, '', address)
      location.reload()
    })
  }
}

declare global {
  interface Window {
    /** Returns a function that activates the waiting version. */
    registerWorkerDouble?: (onNeedRefresh: () => void) => () => Promise<void>
  }
}
