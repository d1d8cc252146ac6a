import { shallowReactive } from 'vue'
import { isNavigationFailure, NavigationFailureType, type RouteLocationNormalized } from 'vue-router'
import type { StartStep } from '../runtime/StartStep'
import { singleton } from '../runtime/singleton'

/** Overlays must not change the hash during a navigation. */
const pending = singleton('pending-route-change', () => shallowReactive({ fullPath: null as string | null }))

export function markRouteChangeStart(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  pending.fullPath = to.path === from.path ? null : to.fullPath
}

export const installPendingRouteChange: StartStep = ({ router }) => {
  router.afterEach((to, _, failure) => {
    // A cancelled navigation was replaced by a newer one, which is still pending.
    const isReplaced = isNavigationFailure(failure, NavigationFailureType.cancelled)
    if (!isReplaced || pending.fullPath === to.fullPath) pending.fullPath = null
  })
  router.onError(() => {
    pending.fullPath = null
  })
}

export const isRouteChangePending = () => pending.fullPath !== null
