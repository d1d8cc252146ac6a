import type { PhoneShell, TransferProgress } from '../platform/phoneShell'
import { recordCall, recordedCall } from './callRecord'
import { createListeners } from './listeners'

type PackageCalls = Pick<PhoneShell, 'cache' | 'transfer' | 'installer'>

const CACHE_URI = 'file:///cache/'
/** The first line of the local service's sample package: id and certificate. */
const OWN_SIGNATURE = 'app.zorvan zorvan\n'
const DOWNLOAD_STEPS = 20
const STEP_MS = 80

/** Android's cache folder, downloads and package installer. */
export function createPackageDouble({ resume }: { resume: () => void }): PackageCalls {
  const files = new Map<string, Uint8Array>()
  const progress = createListeners<TransferProgress>()
  let granted = false

  const namesIn = (folder: string) =>
    [...files.keys()]
      .filter((path) => path.startsWith(`${folder}/`))
      .map((path) => path.slice(folder.length + 1))

  function fileAt(path: string) {
    const file = files.get(path)
    if (!file) throw new Error(`${path} does not exist`)
    return file
  }

  async function download({ url, target }: { url: string; target: string }) {
    const response = await fetch(url)
    if (!response.ok) throw new Error(`HTTP ${response.status}`)
    const file = new Uint8Array(await response.arrayBuffer())
    for (let step = 1; step <= DOWNLOAD_STEPS; step++) {
      await new Promise((resolve) => setTimeout(resolve, STEP_MS))
      const part = file.subarray(0, (file.length * step) / DOWNLOAD_STEPS)
      files.set(target.slice(CACHE_URI.length), part)
      progress.emit({ type: 'download', bytes: part.length, total: file.length, isTotalKnown: true })
    }
  }

  return {
    cache: {
      uriOf: async (path) => CACHE_URI + path,
      makeFolder: recordedCall('cache.makeFolder'),
      list: async (folder) => namesIn(folder),
      sizeOf: async (path) => fileAt(path).length,
      read: recordedCall('cache.read', (path, offset, length) => fileAt(path).slice(offset, offset + length)),
      async write(path, base64) {
        recordCall('cache.write', path)
        files.set(
          path,
          Uint8Array.from(atob(base64), (character) => character.charCodeAt(0)),
        )
      },
      remove: recordedCall('cache.remove', (path) => void files.delete(path)),
      removeFolder: recordedCall('cache.removeFolder', (folder) => {
        for (const name of namesIn(folder)) files.delete(`${folder}/${name}`)
      }),
    },
    transfer: { download: recordedCall('transfer.download', download), onProgress: progress.add },
    installer: {
      canInstall: async () => ({ granted }),
      openSettings: recordedCall('installer.openSettings', () => {
        granted = confirm('Allow Zorvan to install apps?')
        resume()
      }),
      install: recordedCall('installer.install', ({ filePath }) => {
        const start = fileAt(filePath.slice(CACHE_URI.length)).subarray(0, OWN_SIGNATURE.length)
        if (new TextDecoder().decode(start) !== OWN_SIGNATURE)
          throw new Error('Not signed by this application')
      }),
    },
  }
}

export const nativeGet: PhoneShell['http']['get'] = async ({ url, responseType, ...limits }) => {
  // Without the headers: a native request needs no CORS preflight, and the local service grants none for them.
  const response = await fetch(url, {
    signal: AbortSignal.timeout(limits.connectTimeout + limits.readTimeout),
  })
  const data = responseType === 'json' ? await response.text() : base64Of(await response.arrayBuffer())
  return { status: response.status, data }
}

const base64Of = (buffer: ArrayBuffer) =>
  btoa(Array.from(new Uint8Array(buffer), (byte) => String.fromCharCode(byte)).join(''))
