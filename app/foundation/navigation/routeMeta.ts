import 'vue-router'
import type { Component } from 'vue'
import type { RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import type { AppError } from './appError'

type GuardResult = undefined | boolean | RouteLocationRaw

/** Undefined or true: continue. False: cancel. A location: redirect. */
export type PageGuard = (
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
) => GuardResult | Promise<GuardResult>

/**
 * Each room may have a `routes.ts` that exports `routes: RouteRecordRaw[]`. Load pages lazily:
 * `component: () => import('./SomePage.vue')`.
 */
declare module 'vue-router' {
  interface RouteMeta {
    /** The layout. Default: `chat`. */
    layout?: 'chat' | 'standalone-wide' | 'lab' | 'landing' | 'none'
    /** Anything but true shows the error page, with status 404 by default. */
    validate?: (to: RouteLocationNormalized) => boolean | AppError
    /** Run in this order before the page loads. */
    guards?: ('auth' | 'guest' | PageGuard)[]
    /** The back button skips this page. */
    goBackSkip?: boolean
    /** The page's overlays follow its path, so Back closes them by navigating. */
    overlayInPath?: boolean
    /** The title that the layout's header shows: a text's key, or the text itself. */
    title?: string
    /** The page has no `h1` of its own: the title in the header is it. */
    titleIsHeading?: true
    /** Visitors need no toasts or dialogs here, so their code isn't prefetched. */
    isReadingOnly?: true
    /** False: no footer, and the page scrolls by itself. */
    footer?: false
    layoutComponent?: Component | null
  }
}
