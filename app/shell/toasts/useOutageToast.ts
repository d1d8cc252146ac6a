import { computed, watch } from 'vue'
import { toast } from 'vue-sonner'
import { translate } from '@/foundation/i18n/i18n'
import { useLasting } from '@/foundation/loading/useLasting'
import { useAuthState } from '@/session/state/useAuthState'

const OUTAGE_TOAST = 'service-outage'
const PATIENCE_MS = 5_000

/** Shows a toast while the session can't be read, since pages stay empty. */
export function useOutageToast() {
  const { status, user } = useAuthState()
  const isLate = useLasting(() => status.value === 'loading', PATIENCE_MS)
  /** Keeps the last state while the session is being refetched. */
  const isOut = computed<boolean>((before = false) =>
    status.value === 'loading' ? before || isLate.value : status.value === 'unknown' && !user.value,
  )
  watch(
    isOut,
    (isOut, wasOut) => {
      // A toast is dismissed with a delay, which would also remove one that is shown right after.
      if (!isOut) return wasOut && toast.dismiss(OUTAGE_TOAST)
      toast.warning(translate('service-unreachable'), {
        id: OUTAGE_TOAST,
        duration: Number.POSITIVE_INFINITY,
      })
    },
    { immediate: true },
  )
}
