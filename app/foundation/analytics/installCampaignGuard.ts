import type { Router } from 'vue-router'
import { loadWithRetry } from '../loading/loadWithRetry'

/** Install before guards that redirect, which would drop the parameters. */
export function installCampaignGuard(router: Router) {
  router.beforeEach(({ fullPath, query }) => {
    if (!/utm_/i.test(fullPath)) return
    void loadWithRetry(() => import('./campaign')).then(({ rememberCampaign }) => rememberCampaign(query))
  })
}
