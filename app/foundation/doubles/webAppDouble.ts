import { recordedCall } from './callRecord'
import { startOption } from './startOptions'

/** The installed web app. With `?update=`, its service worker has a newer version waiting. */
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
    /** Returns how to start the waiting version. */
    registerWorkerDouble?: (onNeedRefresh: () => void) => () => Promise<void>
  }
}
