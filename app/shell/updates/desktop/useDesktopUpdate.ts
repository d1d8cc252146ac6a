import { createGlobalState } from '@vueuse/core'
import { onScopeDispose, ref, shallowRef } from 'vue'
import { desktopBridge, type UpdaterStatus } from '@/foundation/platform/desktopBridge'
import type { UpdateOffer } from '../prompt/updateLedger'
import { useUpdateLog } from '../prompt/updateLog'
import { useUpdatePrompt } from '../prompt/useUpdatePrompt'

/** The desktop shell downloads updates by itself; the person only chooses when to restart. */
export const useDesktopUpdate = createGlobalState(() => {
  const updater = desktopBridge()?.updater
  const { record } = useUpdateLog('desktop')
  const ready = shallowRef<UpdateOffer | null>(null)
  const restarting = ref(false)
  const prompt = useUpdatePrompt({
    offer: ready,
    ownGates: () => ({ 'update downloaded': ready.value !== null }),
  })

  function start() {
    if (!updater) {
      record('warn', 'no updater on the bridge', 'this shell predates the preload exposing it')
      return
    }
    record('info', 'listening to the shell updater')
    onScopeDispose(updater.onStatus(onStatus))
    prompt.start({ evaluate })
  }

  function onStatus({ state, version, percent }: UpdaterStatus) {
    const detail = [version, percent === undefined ? '' : `${Math.round(percent)}%`].join(' ')
    record(state === 'error' ? 'bad' : 'info', `shell updater: ${state}`, detail)
    if (state === 'downloaded')
      ready.value = { version: version || null, build: version || 'desktop-pending' }
  }

  function evaluate() {
    if (prompt.request()) record('good', 'restart banner requested', ready.value?.build)
  }

  async function restart() {
    if (!prompt.isOpen.value || restarting.value) return
    restarting.value = true
    prompt.markOpened()
    try {
      await updater?.quitAndInstall()
    } catch (error) {
      record('bad', 'restart failed', error)
      // Otherwise the banner would show a loader without a button forever.
      restarting.value = false
    }
  }

  return { ready, isOpen: prompt.isOpen, restarting, start, restart, skip: prompt.skip }
})
