type Listener<T> = (value: T) => void

export interface UpdaterStatus {
  state: string
  version?: string
  percent?: number
}

/** The API that the desktop shell exposes on `window`. */
export interface DesktopBridge {
  platform: string
  titleBar: {
    minimize(): void
    toggleMaximize(): void
    close(): void
    restore(): void
    isMaximized(): boolean | Promise<boolean>
    onMaximizeChanged(listener: Listener<boolean>): void
    onFullscreenChanged(listener: Listener<boolean>): void
    onInactiveChanged(listener: Listener<boolean>): void
  }
  io: {
    hasPrivilege(): Promise<boolean>
    elevateProcess(): Promise<void>
    openExternal(url: string): Promise<void>
    /** Older shells lack it. */
    saveFile?(name: string, bytes: Uint8Array): Promise<string | undefined>
    openFile(path: string): Promise<string | undefined>
    showInFolder(path: string): Promise<void>
  }
  auth: {
    consumeLaunchUrl(): Promise<string | undefined>
    onDeepLink(listener: Listener<string>): void
  }
  /** Older shells lack it. */
  updater?: {
    onStatus(listener: Listener<UpdaterStatus>): () => void
    quitAndInstall(): Promise<void>
  }
}

declare global {
  interface Window {
    ombrixDesktop?: DesktopBridge
  }
}

export const desktopBridge = () => (typeof window === 'undefined' ? undefined : window.ombrixDesktop)
