import type { App } from 'vue'
import { createRouter, createWebHistory, type RouteRecordRaw, type Router } from 'vue-router'
import { installCampaignGuard } from '@/foundation/analytics/installCampaignGuard'
import { lateTextsLoaded } from '@/foundation/loading/lateTexts'
import { clearError, showError } from '@/foundation/navigation/appError'
import { markRouteChangeStart } from '@/foundation/navigation/pendingRouteChange'
import type { PageGuard } from '@/foundation/navigation/routeMeta'
import { useHomePath } from '@/foundation/navigation/useHomePath'
import { usePlatform } from '@/foundation/platform/usePlatform'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { applyUserLanguage } from '@/session/state/userLanguage'
import { currentLayout, loadLayout } from '../layouts/layouts'
import { closeByBack } from './closeByBack'
import { pageError } from './pageError'

const rooms = import.meta.glob<{ routes: RouteRecordRaw[] }>('/app/*/routes.ts', { eager: true })

export function createAppRouter(app: App): Router {
  const router = createRouter({
    history: createWebHistory(),
    routes: Object.values(rooms).flatMap((room) => room.routes),
  })

  const { isDrawerOpen, closeSidebar } = useSidebar()
  closeByBack(router)
  router.beforeEach((to, from) => markRouteChangeStart(to, from))
  router.beforeEach((to) => {
    const home = useHomePath()
    if (to.name !== 'missing' || !usePlatform().isNativeShell || to.path === home) return
    console.warn(`[shell] no route matches ${to.fullPath} — going home to ${home}`)
    return { path: home, replace: true }
  })
  installCampaignGuard(router)
  router.beforeEach(async (to, from) => {
    if (pageError(to)) return
    for (const guard of to.meta.guards ?? []) {
      const run = typeof guard === 'string' ? await namedGuard(guard) : guard
      const answer = await run(to, from)
      if (answer === undefined || answer === true) continue
      // Replaces the entry if it was reached by Back or Forward, to avoid a loop.
      const isInHistory = router.options.history.location === to.fullPath
      return answer && isInHistory ? { ...router.resolve(answer), replace: true } : answer
    }
    // The page's own code is fetched next: its frame comes along.
    loadLayout(to, { app, router }).catch(() => {})
  })

  router.beforeResolve(async (to, from) => {
    // An open page has its layout and texts. Waiting for them again would leave the next key press to the previous
    // conversation.
    if (to.matched[0] !== from.matched[0]) {
      to.meta.layoutComponent = await loadLayout(to, { app, router })
      await lateTextsLoaded()
    }
    await applyUserLanguage()
  })
  router.afterEach((to, from, failure) => {
    if (failure) return
    if (to.meta.layoutComponent !== undefined) currentLayout.value = to.meta.layoutComponent
    const error = pageError(to)
    if (error) showError(error)
    else if (to.path !== from.path) clearError()
    // A notice or a memory may open a conversation while the drawer covers the page. A new conversation that gets its id
    // only replaces the URL.
    const opensConversation = to.params.id && to.path !== from.path && !router.options.history.state.replaced
    if (opensConversation && isDrawerOpen.value) closeSidebar()
  })
  return router
}

let guards: Record<'auth' | 'guest', PageGuard> | undefined

/** Loaded on first use, and kept, since `import()` takes its time also for what is there. */
async function namedGuard(name: 'auth' | 'guest') {
  if (!guards) {
    const { authGuard, guestGuard } = await import('@/session/guards/guards')
    guards = { auth: authGuard, guest: guestGuard }
  }
  return guards[name]
}
