import { recordCall, recordedCall } from './callRecord'
import { startOption } from './startOptions'

/** Simulates the web app on an iPhone's home screen. With `?update=`, a newer service worker is waiting. */
export function installWebAppDouble() {
  Object.defineProperty(navigator, 'standalone', { value: true, configurable: true })
  const share = async ({ files = [] }: ShareData) => recordCall('share', ...files.map(({ name }) => name))
  Object.defineProperty(navigator, 'share', { value: share, configurable: true })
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
