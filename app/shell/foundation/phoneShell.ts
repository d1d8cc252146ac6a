/** The calls that the application makes to the phone shell's plugins. */
export interface PhoneShell {
  platform: 'android' | 'ios'
  app: {
    getInfo(): Promise<{ version: string }>
    getLaunchUrl(): Promise<string | undefined>
    onUrlOpen(listener: (url: string) => void): () => void
    onResume(listener: () => void): () => void
  }
  haptics: {
    impact(style: 'LIGHT' | 'MEDIUM' | 'HEAVY'): Promise<void>
    notification(type: 'SUCCESS' | 'WARNING' | 'ERROR'): Promise<void>
    selectionStart(): Promise<void>
    selectionChanged(): Promise<void>
    selectionEnd(): Promise<void>
  }
  browser: { open(url: string): Promise<void>; close(): Promise<void> }
  files: {
    /** Writes into the documents folder and answers the file's address. */
    write(path: string, bytes: Uint8Array): Promise<string>
    open(uri: string, mediaType: string): Promise<void>
    share(uri: string): Promise<void>
  }
  http: {
    request(request: {
      url: string
      method: string
      headers: Record<string, string>
      body?: string
    }): Promise<{ status: number; headers: Record<string, string>; body: string }>
  }
  /** iOS: hands the session of the system browser to the web view. */
  sessionTransfer: { authenticate(url: string, callbackScheme: string): Promise<string> }
}

declare global {
  interface Window {
    ombrixPhone?: PhoneShell
  }
}

export const phoneShell = () => (typeof window === 'undefined' ? undefined : window.ombrixPhone)
