import 'vue-router'
import type { RouteLocationNormalized, RouteLocationRaw } from 'vue-router'

type GuardAnswer = undefined | boolean | RouteLocationRaw

/** Nothing or true lets pass, false stays, a location goes there instead. */
export type PageGuard = (
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
) => GuardAnswer | Promise<GuardAnswer>

/**
 * Every room may have a `routes.ts` that exports `routes: RouteRecordRaw[]`; the frame collects them.
 * Pages load on first visit: `component: () => import('./SomePage.vue')`.
 */
declare module 'vue-router' {
  interface RouteMeta {
    /** The frame around the page. Default: `chat`. */
    layout?: 'chat' | 'standalone-wide' | 'lab' | 'landing' | 'none'
    /** Run in this order before the page loads. */
    guards?: ('auth' | 'guest' | PageGuard)[]
    /** The back button passes over this page. */
    goBackSkip?: boolean
    /** Key of the title that the layout's header shows. */
    title?: string
  }
}
