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
  keyboard: {
    /** Hands over the keyboard's height where it is known; answers how to stop listening. */
    on(event: 'willShow' | 'willHide' | 'didHide', listener: (height: number) => void): () => void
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
  /** iOS: redeems a sign-in of the system browser and gives its session to the web view. */
  sessionTransfer: { exchange(grant: { token: string; state: string; codeVerifier: string }): Promise<void> }
}

declare global {
  interface Window {
    ombrixPhone?: PhoneShell
  }
}

export const phoneShell = () => (typeof window === 'undefined' ? undefined : window.ombrixPhone)
