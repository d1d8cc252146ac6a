import { useTimestamp } from '@vueuse/core'
import { computed, ref } from 'vue'
import { phoneShell } from '@/foundation/platform/phoneShell'
import { useDesktopUpdate } from '../desktop/useDesktopUpdate'
import { APK_FOLDER, apkCachePath } from '../direct/apkCache'
import { useDirectAndroidUpdate } from '../direct/useDirectAndroidUpdate'
import { storedLedger, UPDATE_LEDGER_KEY } from '../prompt/storedLedger'
import { UPDATE_CHECK_INTERVAL_MS, UPDATE_WARM_UP_MS } from '../prompt/updateLedger'
import { useUpdateLog } from '../prompt/updateLog'
import { formatRemainingShort, formatUpdateLogText } from './debugTexts'

/** What the debug panel shows and does. It is for testers, and English only. */
export function useUpdateDebug() {
  const direct = useDirectAndroidUpdate()
  const desktop = useDesktopUpdate()
  const { events, record } = useUpdateLog('android')
  const now = useTimestamp({ interval: 1000 })
  const isBusy = ref(false)

  const installed = computed(() => direct.installedVersionCode.value ?? '—')
  const ledger = computed(() => (storedLedger.value ? JSON.stringify(storedLedger.value) : 'empty'))
  const facts = computed(() => {
    const manifest = direct.manifest.value
    const nextCheck = countdownTo(direct.checkedAt.value + UPDATE_CHECK_INTERVAL_MS) ?? 'ready'
    return {
      installed: installed.value,
      offered: manifest ? `${manifest.versionCode} · ${manifest.versionName}` : 'none',
      phase: direct.phase.value,
      banner: direct.isOpen.value ? 'on screen' : 'hidden',
      'warm-up': countdownTo(direct.bootAt.value + UPDATE_WARM_UP_MS) ?? 'done',
      'next check': direct.checking.value ? 'running…' : nextCheck,
      desktop: desktop.ready.value ? `ready ${desktop.ready.value.version ?? ''}`.trim() : 'idle',
    }
  })

  const actions = {
    'check now': oneAtATime('check', async () => {
      record('info', '— check now (debug) —')
      await direct.check({ force: true })
    }),
    'clear cooldown': oneAtATime('clear cooldown', async () => {
      storedLedger.value = null
      record('info', `— cleared ${UPDATE_LEDGER_KEY} (debug) —`)
    }),
    'clear apk': oneAtATime('clear download', async () => {
      const cache = phoneShell()?.cache
      if (!cache) throw new Error('not in the phone shell')
      const manifest = direct.manifest.value
      await (manifest ? cache.remove(apkCachePath(manifest)) : cache.removeFolder(APK_FOLDER))
      record('info', '— cleared the cached APK (debug) —')
    }),
  }

  function report() {
    const closed = direct.refusedGates.value.join(', ')
    return [
      `manifest  ${direct.manifestUrl}`,
      `installed ${installed.value}`,
      `ledger    ${ledger.value}`,
      `gates     ${closed ? `closed: ${closed}` : 'all open'}`,
      '',
      formatUpdateLogText(events.value, Date.now()),
    ].join('\n')
  }

  function countdownTo(time: number) {
    return time > now.value ? formatRemainingShort(time - now.value) : undefined
  }

  function oneAtATime(name: string, action: () => Promise<void>) {
    return async () => {
      isBusy.value = true
      await action().catch((error) => record('bad', `${name} failed`, error))
      isBusy.value = false
    }
  }

  return { now, facts, gates: direct.gates, manifestUrl: direct.manifestUrl, ledger, actions, isBusy, report }
}
