/*
 * Runs an install attempt and exposes its phase and progress as refs. `install` downloads the
 * package, obtains the install permission, hands the file to the system installer and calls
 * `onLaunched`. `enter` sets phase and progress together, so a fraction from one phase doesn't
 * linger in the next. An error from any step ends in `failed`, after which another attempt may
 * start.
 */
import { computed, ref } from 'vue'
import type { PhoneShell } from '@/foundation/platform/phoneShell'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { useUpdateLog } from '../prompt/updateLog'
import { apkCachePath, cleanApkCache } from './apkCache'
import type { ApkManifest } from './apkManifest'
import { downloadApk } from './downloadApk'

export type DirectUpdatePhase = 'offered' | 'downloading' | 'opening' | 'permission' | 'ready' | 'failed'

/**
 * `ready` and `failed` are left out, so a person can tap install again from either.
 */
const BUSY_PHASES: DirectUpdatePhase[] = ['downloading', 'opening', 'permission']
const PERMISSION_WAIT_MS = 300_000

/** One attempt at a time: download, permission, system installer. */
export function useApkInstall({ onLaunched }: { onLaunched: () => void }) {
  const { record } = useUpdateLog('android')
  const phase = ref<DirectUpdatePhase>('offered')
  const progress = ref<number | null>(null)
  const isBusy = computed(() => BUSY_PHASES.includes(phase.value))

  async function install(phone: PhoneShell, manifest: ApkManifest) {
    if (isBusy.value) return
    record('info', 'install tapped', { build: manifest.versionCode, from: phase.value })
    useHaptics().play('tap')
    // Set before the first await, so a second tap in the same moment already finds the attempt
    // busy.
    enter('downloading')
    const path = apkCachePath(manifest)
    try {
      await downloadApk(phone, manifest, (fraction) => enter('downloading', fraction))
      enter('opening', 1)
      // Without the permission the installer is skipped, yet the phase still becomes `ready`. The
      // package stays in the cache, where the next attempt can reuse it if it can be proved whole.
      if (await obtainPermission(phone)) await launchInstaller(phone, path)
      enter('ready', 1)
    } catch (error) {
      record('bad', 'install failed', error)
      // Covers a failed installer call as well as a failed download. An error from the removal is
      // swallowed so that the `failed` phase is still reached.
      await phone.cache.remove(path).catch(() => {})
      enter('failed')
      useHaptics().play('error')
    }
  }

  async function obtainPermission(phone: PhoneShell) {
    if ((await phone.installer.canInstall()).granted) return true
    record('warn', 'install permission not granted, opening settings')
    enter('permission', 1)
    await visitPermissionScreen(phone)
    // Returning from settings proves nothing, so the permission is read again.
    const { granted } = await phone.installer.canInstall()
    if (granted) record('good', 'install permission granted, continuing')
    else record('warn', 'install permission still not granted')
    return granted
  }

  async function launchInstaller({ cache, installer }: PhoneShell, path: string) {
    enter('opening', 1)
    const filePath = await cache.uriOf(path)
    record('info', 'handing the APK to Android', filePath)
    await installer.install({ filePath })
    record('good', 'system installer launched')
    // Reached only if the installer call resolves, so a failed launch isn't reported as a started
    // update.
    onLaunched()
    void cleanApkCache(cache, path)
  }

  function enter(next: DirectUpdatePhase, fraction: number | null = null) {
    phase.value = next
    progress.value = fraction
  }

  return { phase, progress, isBusy, install, reset: () => enter('offered') }
}

/** Listens first, since the user may return before the call resolves. */
async function visitPermissionScreen({ app, installer }: PhoneShell) {
  let stopListening = () => {}
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    // Whichever comes first settles the wait: a resume, the five-minute timer or a failure to open
    // the settings. The timer resolves rather than rejects, so giving up leads to a second
    // permission check, not to `failed`.
    await new Promise<void>((resolve, reject) => {
      stopListening = app.onResume(resolve)
      timer = setTimeout(resolve, PERMISSION_WAIT_MS)
      installer.openSettings().catch(reject)
    })
  } finally {
    stopListening()
    clearTimeout(timer)
  }
}
