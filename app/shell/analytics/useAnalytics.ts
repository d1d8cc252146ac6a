import { onMounted } from 'vue'
import { useRouter } from 'vue-router'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { pageSettled } from '@/foundation/loading/pageSettled'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

/** Starts analytics after the first page, and only in a deployment that has set some up. */
export function useAnalytics() {
  const router = useRouter()
  onMounted(async () => {
    if (Object.keys(runtimeConfig().scripts).length === 0) return
    await pageSettled()
    const { startAnalytics } = await loadWithRetry(() => import('./startAnalytics'))
    startAnalytics(router)
  })
}
