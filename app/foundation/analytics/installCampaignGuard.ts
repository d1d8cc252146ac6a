import type { Router } from 'vue-router'
import { untilLoaded } from '../loading/untilLoaded'

/** Must come before the guards that redirect. The navigation doesn't wait for it. */
export function installCampaignGuard(router: Router) {
  router.beforeEach(({ fullPath, query }) => {
    if (!/utm_/i.test(fullPath)) return
    void untilLoaded(() => import('./campaign')).then(({ rememberCampaign }) => rememberCampaign(query))
  })
}
