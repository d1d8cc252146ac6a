/** Update information from the app store. Version names on iOS, the rest on Android. */
export interface StoreUpdateInfo {
  isAvailable: boolean
  availableVersionName?: string
  currentVersionName?: string
  availableVersionCode?: string
  currentVersionCode?: string
  priority?: number
  stalenessDays?: number
}

export interface TransferProgress {
  type: 'download' | 'upload'
  bytes: number
  total: number
  isTotalKnown: boolean
}

/** The calls that the application makes to the phone shell's plugins. */
export interface PhoneShell {
  platform: 'android' | 'ios'
  app: {
    /** On Android `build` is the version code. */
    getInfo(): Promise<{ version: string; build: string }>
    getLaunchUrl(): Promise<string | undefined>
    onUrlOpen(listener: (url: string) => void): () => void
    onResume(listener: () => void): () => void
    /**
     * Called when the app goes to the foreground or background. Returns a function that removes the
     * listener.
     */
    onStateChange(listener: (isActive: boolean) => void): () => void
  }
  haptics: {
    impact(style: 'LIGHT' | 'MEDIUM' | 'HEAVY'): Promise<void>
    notification(type: 'SUCCESS' | 'WARNING' | 'ERROR'): Promise<void>
    selectionStart(): Promise<void>
    selectionChanged(): Promise<void>
    selectionEnd(): Promise<void>
  }
  keyboard: {
    /** Passes the keyboard's height if known. Returns a function that removes the listener. */
    on(event: 'willShow' | 'willHide' | 'didHide', listener: (height: number) => void): () => void
  }
  /** An in-app browser. */
  browser: { open(url: string): Promise<void>; close(): Promise<void> }
  files: {
    /** Writes to the documents folder and resolves to the file's URI. */
    write(path: string, bytes: Uint8Array): Promise<string>
    open(uri: string, mediaType: string): Promise<void>
    /** The title names the share sheet too. */
    share(uri: string, title: string): Promise<void>
  }
  http: {
    request(request: {
      url: string
      method: string
      headers: Record<string, string>
      body?: string
    }): Promise<{ status: number; headers: Record<string, string>; body: string }>
    /** Without the session's cookies. */
    get(request: {
      url: string
      headers?: Record<string, string>
      connectTimeout: number
      readTimeout: number
      responseType: 'json' | 'base64'
    }): Promise<{ status: number; data: unknown }>
  }
  store: { getUpdateInfo(country?: string): Promise<StoreUpdateInfo>; openPage(): Promise<void> }
  transfer: {
    /** `target` is a file URI. */
    download(request: { url: string; target: string }): Promise<void>
    onProgress(listener: (progress: TransferProgress) => void): () => void
  }
  /** Paths are relative to the cache folder. Rejects for missing files. */
  cache: {
    uriOf(path: string): Promise<string>
    makeFolder(path: string): Promise<void>
    list(folder: string): Promise<string[]>
    sizeOf(path: string): Promise<number>
    read(path: string, offset: number, length: number): Promise<Uint8Array>
    write(path: string, base64: string): Promise<void>
    remove(path: string): Promise<void>
    removeFolder(path: string): Promise<void>
  }
  /** Android: the application's own `ApkInstaller` plugin. */
  installer: {
    canInstall(): Promise<{ granted: boolean }>
    openSettings(): Promise<void>
    /** Rejects a package whose id or signing certificate is not the running application's. */
    install(file: { filePath: string }): Promise<void>
  }
  /** iOS: exchanges a token from the system browser for a session in the web view. */
  sessionTransfer: { exchange(grant: { token: string; state: string; codeVerifier: string }): Promise<void> }
}

declare global {
  interface Window {
    ombrixPhone?: PhoneShell
  }
}

export const phoneShell = () => (typeof window === 'undefined' ? undefined : window.ombrixPhone)
