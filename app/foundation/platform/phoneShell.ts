/** What the app store knows. Names are given on iOS, the rest on Android. */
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
    /** Each change between foreground and background. */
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
    /** Hands over the keyboard's height where it is known; answers how to stop listening. */
    on(event: 'willShow' | 'willHide' | 'didHide', listener: (height: number) => void): () => void
  }
  /** A browser over the whole application. */
  browser: { open(url: string): Promise<void>; close(): Promise<void> }
  files: {
    /** Writes into the documents folder and answers the file's address. */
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
    /** `target` is a file's address. */
    download(request: { url: string; target: string }): Promise<void>
    onProgress(listener: (progress: TransferProgress) => void): () => void
  }
  /** Paths lie in the cache folder. A call on what isn't there rejects. */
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
  /** iOS: redeems a sign-in of the system browser and gives its session to the web view. */
  sessionTransfer: { exchange(grant: { token: string; state: string; codeVerifier: string }): Promise<void> }
}

declare global {
  interface Window {
    ombrixPhone?: PhoneShell
  }
}

export const phoneShell = () => (typeof window === 'undefined' ? undefined : window.ombrixPhone)
