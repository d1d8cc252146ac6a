import { shallowReactive } from 'vue'
import { isNavigationFailure, NavigationFailureType, type RouteLocationNormalized } from 'vue-router'
import type { StartStep } from '../runtime/StartStep'
import { singleton } from '../runtime/singleton'

/** While a page is being left, overlays must not write their hash into its address. */
const pending = singleton('pending-route-change', () => shallowReactive({ fullPath: null as string | null }))

export function markRouteChangeStart(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  pending.fullPath = to.path === from.path ? null : to.fullPath
}

export const installPendingRouteChange: StartStep = ({ router }) => {
  router.afterEach((to, _, failure) => {
    // Only a navigation that a newer one has replaced leaves that one pending. A redirect ends at another path.
    const isReplaced = isNavigationFailure(failure, NavigationFailureType.cancelled)
    if (!isReplaced || pending.fullPath === to.fullPath) pending.fullPath = null
  })
  router.onError(() => {
    pending.fullPath = null
  })
}

export const isRouteChangePending = () => pending.fullPath !== null
