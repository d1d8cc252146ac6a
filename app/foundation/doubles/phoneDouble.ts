import type { PhoneShell } from '../platform/phoneShell'
import { requireApiEndpoint } from '../runtime/runtimeConfig'
import { recordCall } from './installDoubles'

export function installPhoneDouble(platform: 'android' | 'ios') {
  const record =
    <T>(name: string, answer?: T) =>
    async (...args: unknown[]) => {
      recordCall(name, ...args)
      return answer as T
    }
  const urlListeners = new Set<(url: string) => void>()

  const shell: PhoneShell = {
    platform,
    app: {
      getInfo: record('getInfo', { version: platform === 'ios' ? '1.0.12' : '1.0.14' }),
      getLaunchUrl: record('getLaunchUrl', undefined),
      onUrlOpen(listener) {
        urlListeners.add(listener)
        return () => urlListeners.delete(listener)
      },
      onResume: () => () => {},
    },
    keyboard: { on: () => () => {} },
    haptics: {
      impact: record('impact'),
      notification: record('notification'),
      selectionStart: record('selectionStart'),
      selectionChanged: record('selectionChanged'),
      selectionEnd: record('selectionEnd'),
    },
    browser: { open: record('browser.open'), close: record('browser.close') },
    files: {
      write: async (path, bytes) => {
        recordCall('files.write', path, bytes.length)
        return `file:///documents/${path}`
      },
      open: record('files.open'),
      share: record('files.share'),
    },
    http: {
      async request({ url, method, headers, body }) {
        recordCall('http.request', method, url)
        const response = await fetch(url, { method, headers, body, credentials: 'include' })
        return {
          status: response.status,
          headers: Object.fromEntries(response.headers),
          body: await response.text(),
        }
      },
    },
    sessionTransfer: {
      async exchange({ token, state, codeVerifier }) {
        recordCall('sessionTransfer.exchange', state)
        const response = await fetch(`${requireApiEndpoint()}/auth/electron/token`, {
          method: 'POST',
          credentials: 'include',
          headers: { 'content-type': 'application/json' },
          body: JSON.stringify({ token, state, code_verifier: codeVerifier }),
        })
        if (!response.ok) throw new Error((await response.json()).message)
      },
    },
  }
  window.ombrixPhone = shell
  window.openDeepLink = (url) => {
    for (const listener of urlListeners) listener(url)
  }
}
