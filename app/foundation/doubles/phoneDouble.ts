import type { PhoneShell } from '../platform/phoneShell'
import { requireApiEndpoint } from '../runtime/runtimeConfig'
import { recordCall, recordedCall } from './callRecord'
import { createListeners } from './listeners'
import { createPackageDouble, nativeGet } from './packageDouble'
import { startOption } from './startOptions'

const INSTALLED_BUILD = 114

export function installPhoneDouble(platform: 'android' | 'ios') {
  const version = platform === 'ios' ? '1.0.12' : '1.0.14'
  const urls = createListeners<string>()
  const resumes = createListeners<void>()
  const states = createListeners<boolean>()

  function resume() {
    states.emit(false)
    states.emit(true)
    resumes.emit()
  }

  const shell: PhoneShell = {
    platform,
    app: {
      getInfo: recordedCall('getInfo', () => ({ version, build: String(INSTALLED_BUILD) })),
      getLaunchUrl: recordedCall('getLaunchUrl'),
      onUrlOpen: urls.add,
      onResume: resumes.add,
      onStateChange: states.add,
    },
    store: {
      getUpdateInfo: recordedCall('store.getUpdateInfo', () => ({
        isAvailable: Boolean(startOption('update')),
        availableVersionName: startOption('update'),
        currentVersionName: version,
        availableVersionCode: String(INSTALLED_BUILD + 1),
        currentVersionCode: String(INSTALLED_BUILD),
      })),
      openPage: recordedCall('store.openPage'),
    },
    ...createPackageDouble({ resume }),
    keyboard: { on: () => () => {} },
    haptics: {
      impact: recordedCall('impact'),
      notification: recordedCall('notification'),
      selectionStart: recordedCall('selectionStart'),
      selectionChanged: recordedCall('selectionChanged'),
      selectionEnd: recordedCall('selectionEnd'),
    },
    browser: { open: recordedCall('browser.open'), close: recordedCall('browser.close') },
    files: {
      write: async (path, bytes) => {
        recordCall('files.write', path, bytes.length)
        return `file:///documents/${path}`
      },
      open: recordedCall('files.open'),
      share: recordedCall('files.share'),
    },
    http: {
      get: recordedCall('http.get', nativeGet),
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
  window.openDeepLink = urls.emit
  window.resumeApp = resume
}

declare global {
  interface Window {
    /** Simulates the phone app going to the background and returning. */
    resumeApp?: () => void
  }
}
