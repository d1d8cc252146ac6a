import { onMounted } from 'vue'
import { useRouter } from 'vue-router'
import { quietMoment } from '@/foundation/loading/quietMoment'
import { untilLoaded } from '@/foundation/loading/untilLoaded'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

/** Starts analytics after the first page, and only in a deployment that has set some up. */
export function useAnalytics() {
  const router = useRouter()
  onMounted(async () => {
    if (Object.keys(runtimeConfig().scripts).length === 0) return
    await quietMoment()
    const { startAnalytics } = await untilLoaded(() => import('./startAnalytics'))
    startAnalytics(router)
  })
}
