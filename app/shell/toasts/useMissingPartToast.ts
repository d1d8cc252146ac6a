import { refDebounced, useOnline } from '@vueuse/core'
import { watch } from 'vue'
import { toast } from 'vue-sonner'
import { translate } from '@/foundation/i18n/i18n'
import { missingComponents } from '@/foundation/loading/lateComponent'
import { unreachedPages } from '@/foundation/loading/reloadOnMissingChunk'

const MISSING_PART_TOAST = 'missing-part'
const MISSING_PAGE_TOAST = 'missing-page'
/** For the retry that begins with the connection. */
const RETRY_PATIENCE_MS = 10_000

/** Shows a toast if an opened component can't be loaded. */
export function useMissingPartToast() {
  watch(
    [missingComponents, refDebounced(useOnline(), RETRY_PATIENCE_MS)],
    ([missing], [wasMissing]) => {
      if (!missing) return wasMissing && toast.dismiss(MISSING_PART_TOAST)
      const online = navigator.onLine
      toast.warning(translate(online ? 'part-missing' : 'part-waits-for-connection'), {
        id: MISSING_PART_TOAST,
        duration: online ? Number.POSITIVE_INFINITY : undefined,
        action: online ? { label: translate('reload-page'), onClick: () => location.reload() } : undefined,
      })
    },
    { immediate: true },
  )
  watch(
    unreachedPages,
    () => void toast.warning(translate('page-needs-connection'), { id: MISSING_PAGE_TOAST }),
  )
}
