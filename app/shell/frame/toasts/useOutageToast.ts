import { watch } from 'vue'
import { toast } from 'vue-sonner'
import { useAuthState } from '../../../session/useAuthState'
import { translate } from '../../foundation/i18n'

const OUTAGE_TOAST = 'service-outage'

/** Pages stay empty while the service can't say who is here: this tells why, until it can. */
export function useOutageToast() {
  const { status, user } = useAuthState()
  let isTold = false
  watch(
    status,
    (now) => {
      if (now === 'loading') return
      const isOut = now === 'unknown' && !user.value
      if (isOut && !isTold)
        toast.warning(translate('service-unreachable'), {
          id: OUTAGE_TOAST,
          duration: Number.POSITIVE_INFINITY,
        })
      if (!isOut && isTold) toast.dismiss(OUTAGE_TOAST)
      isTold = isOut
    },
    { immediate: true },
  )
}
