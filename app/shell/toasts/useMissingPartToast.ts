import { useOnline } from '@vueuse/core'
import { watch } from 'vue'
import { toast } from 'vue-sonner'
import { translate } from '@/foundation/i18n/i18n'
import { missingComponents } from '@/foundation/loading/lateComponent'
import { unreachedPages } from '@/foundation/loading/reloadOnMissingChunk'

const MISSING_PART_TOAST = 'missing-part'
const MISSING_PAGE_TOAST = 'missing-page'

/** Shows a toast if an opened component can't be loaded. */
export function useMissingPartToast() {
  const isOnline = useOnline()
  watch(
    [() => missingComponents.value > 0, isOnline],
    ([isMissing, online]) => {
      if (!isMissing) return void toast.dismiss(MISSING_PART_TOAST)
      toast.warning(translate(online ? 'part-missing' : 'part-waits-for-connection'), {
        id: MISSING_PART_TOAST,
        duration: Number.POSITIVE_INFINITY,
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
