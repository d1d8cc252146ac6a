/*
 * Joins the manifest check, the shared prompt rules and the installer into one updater state for
 * the whole app. `start` hands `check` to the prompt, which calls it after the warm-up, on return
 * to the foreground and when the gates open. A check refreshes the manifest at most every six
 * hours unless forced, keeps it only if it can be offered, and then requests the banner. Status,
 * banner and install all derive from that one `manifest` ref, so clearing it withdraws the offer
 * everywhere.
 */
import { createGlobalState } from '@vueuse/core'
import { computed, ref, shallowRef } from 'vue'
import { type PhoneShell, phoneShell } from '@/foundation/platform/phoneShell'
import { useDistributionChannel } from '@/foundation/platform/useDistributionChannel'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'
import { useAuthState } from '@/session/state/useAuthState'
import { storedLedger } from '../prompt/storedLedger'
import { UPDATE_CHECK_INTERVAL_MS, UPDATE_WARM_UP_MS } from '../prompt/updateLedger'
import { useUpdateLog } from '../prompt/updateLog'
import { useUpdatePrompt } from '../prompt/useUpdatePrompt'
import { apkCachePath, cleanApkCache } from './apkCache'
import {
  type ApkManifest,
  androidReleaseOf,
  isManifestOfferable,
  isSecureAddress,
  offerOf,
} from './apkManifest'
import { fetchManifest, readInstalledCode } from './fetchManifest'
import { useApkInstall } from './useApkInstall'

/** An Android app from outside the stores finds new builds in a manifest, and installs them itself. */
export const useDirectAndroidUpdate = createGlobalState(() => {
  const phone = phoneShell()
  const { channel } = useDistributionChannel()
  const { isAuthenticated } = useAuthState()
  const { record } = useUpdateLog('android')
  const manifestUrl = runtimeConfig().ANDROID_UPDATE_MANIFEST_URL
  const isDirectAndroid = phone?.platform === 'android' && channel === 'direct'

  const manifest = shallowRef<ApkManifest | null>(null)
  // Staleness is measured at the last check, not at the present moment, so it stays fixed between
  // checks.
  const status = computed(() => manifest.value && offerOf(manifest.value, checkedAt.value))
  const installedVersionCode = ref<number | null>(null)
  const checkedAt = ref(0)
  const checking = ref(false)

  const prompt = useUpdatePrompt({
    offer: status,
    // Called inside a computed, so a sign-in updates the gates and can set off a check.
    ownGates: () => ({
      'direct android build': isDirectAndroid,
      'secure manifest address': isSecureAddress(manifestUrl),
      'signed in': isAuthenticated.value,
    }),
  })
  const { bootAt, gates, refusedGates, areGatesOpen, isOpen } = prompt
  // A launched installer is noted in the ledger, which then keeps the prompt quiet for a day.
  const { phase, progress, isBusy, ...attempt } = useApkInstall({ onLaunched: prompt.markOpened })

  function start() {
    if (!isDirectAndroid || !isSecureAddress(manifestUrl)) return
    record('info', 'updater armed', { channel, manifestUrl, warmUpMs: UPDATE_WARM_UP_MS })
    prompt.start({ evaluate: check, onForeground: () => record('info', 'resumed, re-checking') })
  }

  async function check({ force = false } = {}) {
    // A resume or an opening gate can call this during a fetch; the running check then suffices.
    if (checking.value) return
    // Must precede the gate test, because having asked in this load is itself a gate. A forced
    // check still obeys the other gates and the cooldown.
    if (force) prompt.wasPrompted.value = false
    if (!phone || !areGatesOpen.value) return recordClosedGates('check refused by gates')

    // `checkedAt` starts at 0, so the first check is due at once. One hour after a check,
    // 18,000,000 ms remain.
    const nextInMs = checkedAt.value + UPDATE_CHECK_INTERVAL_MS - Date.now()
    if (force || nextInMs <= 0) {
      await refreshManifest(phone)
      // The request takes time, and a sign-out or a what's-new banner may have closed a gate
      // meanwhile.
      if (!areGatesOpen.value) return recordClosedGates('gates closed while checking')
    } else {
      const offered = manifest.value?.versionCode ?? null
      record('info', 'check throttled, last answer stands', { nextInMs, offered })
    }
    if (!status.value) return

    const { build, version } = status.value
    if (prompt.request()) {
      // Clears a `failed` or `ready` left by an earlier attempt, so the new banner starts as an
      // offer.
      attempt.reset()
      record('good', 'banner requested', { build, version })
    } else {
      // Gates and offer were tested above, so a refusal here comes from the warm-up or the ledger.
      // The time since start helps to tell which.
      const sinceStartMs = Date.now() - bootAt.value
      record('warn', 'cooldown is holding the prompt', { build, sinceStartMs, ledger: storedLedger.value })
    }
  }

  async function refreshManifest(phone: PhoneShell) {
    checking.value = true
    // Set before the request, so a failed one also counts and the next unforced try waits six
    // hours.
    checkedAt.value = Date.now()
    const newest = await fetchManifest(phone, manifestUrl)
    // A failed fetch or an unsuitable build replaces the earlier offer with null, which also
    // closes an open banner.
    manifest.value = newest && (await isOfferable(phone, newest)) ? newest : null
    checking.value = false
    void cleanApkCache(phone.cache, manifest.value ? apkCachePath(manifest.value) : undefined)
  }

  async function isOfferable(phone: PhoneShell, newest: ApkManifest) {
    // A code once read is kept for the app's lifetime; after a failed read the next check tries
    // again.
    installedVersionCode.value ??= await readInstalledCode(phone)
    const installed = installedVersionCode.value
    const android = androidReleaseOf(navigator.userAgent)
    const isOffered = isManifestOfferable(newest, installed, android)
    const { versionCode, minAndroidRelease, size } = newest
    const detail = {
      ms: Date.now() - checkedAt.value,
      versionCode,
      installed,
      android,
      minAndroidRelease,
      size,
    }
    if (isOffered) record('good', 'update offered', detail)
    else record('warn', 'manifest read, nothing to offer', detail)
    return isOffered
  }

  function recordClosedGates(label: string) {
    record('warn', label, refusedGates.value.join(', '))
  }

  async function install() {
    if (phone && manifest.value) await attempt.install(phone, manifest.value)
  }

  function skip() {
    // `prompt.skip` has the same guard, but without this one a skip that did nothing would be
    // logged.
    if (!isOpen.value) return
    prompt.skip()
    record('info', 'skipped', { build: status.value?.build, ledger: storedLedger.value })
  }

  const forBanner = { status, isOpen, phase, progress, isBusy, start, install, skip }
  const forDebugging = { gates, refusedGates, bootAt, manifestUrl, manifest, installedVersionCode }
  return { ...forBanner, ...forDebugging, checkedAt, checking, check }
})
