import type { DesktopBridge, UpdaterStatus } from '../platform/desktopBridge'
import { recordCall, recordedCall } from './callRecord'
import { createListeners } from './listeners'
import { startOption } from './startOptions'

export function installDesktopDouble() {
  Object.defineProperty(navigator, 'userAgent', {
    value: `${navigator.userAgent} electron`,
    configurable: true,
  })
  const call =
    (name: string) =>
    (...args: unknown[]) =>
      recordCall(name, ...args)
  let maximized = false
  const maximizeChanges = createListeners<boolean>()
  const deepLinks = createListeners<string>()

  const bridge: DesktopBridge = {
    platform: sessionStorage.getItem('play-shell-platform') ?? 'win32',
    titleBar: {
      minimize: call('minimize'),
      toggleMaximize() {
        maximized = !maximized
        recordCall('toggleMaximize')
        maximizeChanges.emit(maximized)
      },
      close: call('close'),
      restore: call('restore'),
      isMaximized: () => maximized,
      onMaximizeChanged: maximizeChanges.add,
      onFullscreenChanged: () => {},
      onInactiveChanged: () => {},
    },
    io: {
      hasPrivilege: recordedCall('hasPrivilege', () => true),
      elevateProcess: recordedCall('elevateProcess'),
      openExternal: recordedCall('openExternal'),
      saveFile: async (name, bytes) => {
        recordCall('saveFile', name, bytes.length)
        return `/downloads/${name}`
      },
      openFile: recordedCall('openFile'),
      showInFolder: recordedCall('showInFolder'),
    },
    auth: {
      consumeLaunchUrl: recordedCall('consumeLaunchUrl'),
      onDeepLink: deepLinks.add,
    },
    updater: startOption('updater') === 'none' ? undefined : createUpdater(),
  }
  window.ombrixDesktop = bridge
  window.openDeepLink = deepLinks.emit
}

function createUpdater(): DesktopBridge['updater'] {
  const statuses = createListeners<UpdaterStatus>()
  window.reportUpdateStatus = statuses.emit
  return {
    onStatus(listener) {
      const version = startOption('update')
      if (version) {
        listener({ state: 'downloading', version, percent: 62.5 })
        listener({ state: 'downloaded', version })
      }
      return statuses.add(listener)
    },
    quitAndInstall: recordedCall('quitAndInstall'),
  }
}

declare global {
  interface Window {
    /** Simulates a status event of the shell's updater. */
    reportUpdateStatus?: (status: UpdaterStatus) => void
    /** Simulates a deep link opened by the operating system. */
    openDeepLink?: (url: string) => void
  }
}
