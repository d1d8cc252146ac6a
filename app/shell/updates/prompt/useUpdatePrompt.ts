import { computed, onScopeDispose, type Ref, ref, watch } from 'vue'
import { useIsInsideApp } from '@/foundation/navigation/useIsInsideApp'
import { useAnnouncement } from '@/foundation/overlays/announcements'
import { phoneShell } from '@/foundation/platform/phoneShell'
import { storedLedger } from './storedLedger'
import {
  markUpdateOpened,
  markUpdatePrompted,
  markUpdateSkipped,
  shouldPromptUpdate,
  UPDATE_WARM_UP_MS,
  type UpdateOffer,
} from './updateLedger'

interface UpdatePromptOptions {
  offer: Readonly<Ref<UpdateOffer | null>>
  /** Conditions of the platform, by their names in the debug overlay. */
  ownGates: () => Record<string, boolean>
}

interface Triggers {
  evaluate: () => unknown
  /** Runs when the phone app returns to the foreground, before the evaluation. */
  onForeground?: () => void
}

/** When and how often a person is asked to update: the same for store, direct download and desktop. */
export function useUpdatePrompt({ offer, ownGates }: UpdatePromptOptions) {
  const announcement = useAnnouncement('app-update')
  const whatsNew = useAnnouncement('whats-new')
  const isInsideApp = useIsInsideApp()
  const bootAt = ref(0)
  const wasPrompted = ref(false)

  const gates = computed(() => ({
    ...ownGates(),
    'inside the app': isInsideApp.value,
    'slot not held by a coach mark': !announcement.held.value,
    'no whats-new banner': !whatsNew.isPending.value,
    'not already announcing': !announcement.isPending.value,
    'not asked this app load': !wasPrompted.value,
  }))
  const refusedGates = computed(() =>
    Object.entries(gates.value).flatMap(([name, isOpen]) => (isOpen ? [] : [name])),
  )
  const areGatesOpen = computed(() => refusedGates.value.length === 0)
  /** All platforms share one announcement, shown only if there is an offer. */
  const isOpen = computed(() => announcement.isShowing.value && offer.value !== null)

  /** Evaluates after the warm-up, in the foreground and when the gates open, while the caller's scope lives. */
  function start({ evaluate, onForeground }: Triggers) {
    bootAt.value = Date.now()
    let timer = setTimeout(endWarmUp, UPDATE_WARM_UP_MS)
    function endWarmUp() {
      // Checks the remaining time, since timers may fire early.
      const left = bootAt.value + UPDATE_WARM_UP_MS - Date.now()
      if (left > 0) timer = setTimeout(endWarmUp, left)
      else evaluate()
    }
    const stopListening = phoneShell()?.app.onStateChange((isActive) => {
      if (!isActive) return
      onForeground?.()
      evaluate()
    })
    watch(areGatesOpen, (areOpen) => areOpen && evaluate())
    onScopeDispose(() => {
      clearTimeout(timer)
      stopListening?.()
    })
  }

  /** Requests the banner if gates, warm-up and cooldown allow it. */
  function request(): boolean {
    if (!areGatesOpen.value || !offer.value) return false
    if (!shouldPromptUpdate(Date.now(), bootAt.value, offer.value, storedLedger.value)) return false
    mark(markUpdatePrompted)
    wasPrompted.value = true
    announcement.request()
    return true
  }

  function skip() {
    if (!isOpen.value) return
    announcement.withdraw()
    mark(markUpdateSkipped)
  }

  function mark(marker: typeof markUpdatePrompted) {
    if (offer.value) storedLedger.value = marker(storedLedger.value, offer.value.build, Date.now())
  }

  return {
    bootAt,
    wasPrompted,
    gates,
    refusedGates,
    areGatesOpen,
    isOpen,
    start,
    request,
    skip,
    withdraw: announcement.withdraw,
    markOpened: () => mark(markUpdateOpened),
  }
}
