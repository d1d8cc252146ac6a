import { createGlobalState } from '@vueuse/core'
import { shallowRef } from 'vue'
import { type PhoneShell, phoneShell } from '@/foundation/platform/phoneShell'
import { useDistributionChannel } from '@/foundation/platform/useDistributionChannel'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { useAuthState } from '@/session/state/useAuthState'
import { UPDATE_CHECK_INTERVAL_MS, type UpdateOffer } from '../prompt/updateLedger'
import { useUpdatePrompt } from '../prompt/useUpdatePrompt'
import { mapStoreUpdateInfo, storeCountry } from './storeOffer'

/** A phone app from a store learns of new versions there, and sends the person to its page. */
export const useNativeAppUpdate = createGlobalState(() => {
  const phone = phoneShell()
  const { channel, isLocalAppStore } = useDistributionChannel()
  const { isAuthenticated } = useAuthState()
  const isStoreBuild = !isLocalAppStore && (phone?.platform === 'ios' || channel !== 'direct')

  const status = shallowRef<UpdateOffer | null>(null)
  const prompt = useUpdatePrompt({
    offer: status,
    ownGates: () => ({ 'store build': isStoreBuild, 'signed in': isAuthenticated.value }),
  })
  let checkedAt = 0
  let isChecking = false

  async function evaluate() {
    if (!phone || isChecking || !prompt.areGatesOpen.value) return
    if (Date.now() - checkedAt >= UPDATE_CHECK_INTERVAL_MS) {
      isChecking = true
      checkedAt = Date.now()
      status.value = await askStore(phone).catch(() => null)
      isChecking = false
    }
    prompt.request()
  }

  function update() {
    if (!prompt.isOpen.value) return
    prompt.withdraw()
    useHaptics().play('tap')
    prompt.markOpened()
    phone?.store.openPage().catch(() => {})
  }

  return { status, isOpen: prompt.isOpen, start: () => prompt.start({ evaluate }), skip: prompt.skip, update }
})

async function askStore({ platform, store }: PhoneShell) {
  const country = platform === 'ios' ? storeCountry(navigator.language) : undefined
  return mapStoreUpdateInfo(await store.getUpdateInfo(country), platform)
}
