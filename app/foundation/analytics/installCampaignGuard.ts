import type { Router } from 'vue-router'
import { untilLoaded } from '../loading/untilLoaded'

/** Install before guards that redirect, which would drop the parameters. */
export function installCampaignGuard(router: Router) {
  router.beforeEach(({ fullPath, query }) => {
    if (!/utm_/i.test(fullPath)) return
    void untilLoaded(() => import('./campaign')).then(({ rememberCampaign }) => rememberCampaign(query))
  })
}
