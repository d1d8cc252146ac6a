import { onMounted } from 'vue'
import { useRouter } from 'vue-router'
import { untilLoaded } from '@/foundation/loading/untilLoaded'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'
import { useQuietMoment } from '../root/useQuietMoment'

/** Starts analytics after the first page, and only in a deployment that has set some up. */
export function useAnalytics() {
  const router = useRouter()
  const quietMoment = useQuietMoment()
  onMounted(async () => {
    if (Object.keys(runtimeConfig().scripts).length === 0) return
    await quietMoment()
    const { startAnalytics } = await untilLoaded(() => import('./startAnalytics'))
    startAnalytics(router)
  })
}
