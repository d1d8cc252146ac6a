import type { DesktopBridge } from '../platform/desktopBridge'
import { recordCall } from './installDoubles'

export function installDesktopDouble() {
  Object.defineProperty(navigator, 'userAgent', {
    value: `${navigator.userAgent} electron`,
    configurable: true,
  })
  const call =
    (name: string) =>
    (...args: unknown[]) =>
      recordCall(name, ...args)
  const asyncCall =
    <T>(name: string, answer?: T) =>
    async (...args: unknown[]) => {
      recordCall(name, ...args)
      return answer as T
    }
  let maximized = false
  const maximizeListeners: ((value: boolean) => void)[] = []
  const deepLinkListeners: ((url: string) => void)[] = []

  const bridge: DesktopBridge = {
    platform: sessionStorage.getItem('play-shell-platform') ?? 'win32',
    titleBar: {
      minimize: call('minimize'),
      toggleMaximize() {
        maximized = !maximized
        recordCall('toggleMaximize')
        for (const listener of maximizeListeners) listener(maximized)
      },
      close: call('close'),
      restore: call('restore'),
      isMaximized: () => maximized,
      onMaximizeChanged: (listener) => void maximizeListeners.push(listener),
      onFullscreenChanged: () => {},
      onInactiveChanged: () => {},
    },
    io: {
      hasPrivilege: asyncCall('hasPrivilege', true),
      elevateProcess: asyncCall('elevateProcess'),
      openExternal: asyncCall('openExternal'),
      saveFile: async (name, bytes) => {
        recordCall('saveFile', name, bytes.length)
        return `/downloads/${name}`
      },
      openFile: asyncCall('openFile'),
      showInFolder: asyncCall('showInFolder'),
    },
    auth: {
      consumeLaunchUrl: asyncCall('consumeLaunchUrl'),
      onDeepLink: (listener) => void deepLinkListeners.push(listener),
    },
    updater: { onStatus: () => () => {}, quitAndInstall: asyncCall('quitAndInstall') },
  }
  window.ombrixDesktop = bridge
  window.openDeepLink = (url) => {
    for (const listener of deepLinkListeners) listener(url)
  }
}

declare global {
  interface Window {
    /** Plays the operating system handing an address to the running application. */
    openDeepLink?: (url: string) => void
  }
}
