import { reactive, readonly, ref } from 'vue'
import { desktopBridge } from './desktopBridge'
import { usePlatform } from './usePlatform'

const titleBarStats = reactive({ isMaximized: false, isFullscreen: false })
const isInactive = ref(false)
let isListening = false
let privilege: Promise<boolean> | undefined

/** The desktop window. Without the shell's bridge only `isElectron` and `platform` are known. */
export function useElectron() {
  const { isElectron } = usePlatform()
  const bridge = isElectron ? desktopBridge() : undefined
  if (!bridge) return { isElectron, platform: undefined, auth: undefined }

  if (!isListening) {
    isListening = true
    bridge.titleBar.onMaximizeChanged((value) => {
      titleBarStats.isMaximized = value
    })
    bridge.titleBar.onFullscreenChanged((value) => {
      titleBarStats.isFullscreen = value
    })
    bridge.titleBar.onInactiveChanged((value) => {
      isInactive.value = value
    })
  }
  const { minimize, toggleMaximize, isMaximized, close, restore } = bridge.titleBar
  return {
    isElectron,
    platform: bridge.platform,
    auth: bridge.auth,
    titleBarActions: { minimize, toggleMaximize, isMaximized, close, restore },
    titleBarStats: readonly(titleBarStats),
    isInactive: readonly(isInactive),
    getPrivilege: () => {
      privilege ??= bridge.io.hasPrivilege()
      return privilege
    },
    elevateProcess: () => bridge.io.elevateProcess(),
  }
}
