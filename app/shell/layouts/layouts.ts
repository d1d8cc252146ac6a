import { until } from '@vueuse/core'
import { type Component, shallowRef } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { useService } from '@/foundation/runtime/services'
import { settledUidOf } from '@/session/state/sessionSnapshot'

const load: Record<string, () => Promise<{ default: Component }>> = {
  chat: () => import('./ChatLayout.vue'),
  'standalone-wide': () => import('./StandaloneWideLayout.vue'),
  landing: () => import('@/site/layout/LandingLayout.vue'),
  lab: () => import('./LabLayout.vue'),
}

/** The current page's layout. Null for pages without one. */
export const currentLayout = shallowRef<Component | null>(null)

let realtime: Promise<void> | undefined

/** Loaded with the chat or after signing in, since visitors need no realtime events. */
function startRealtime(context: Parameters<StartStep>[0]) {
  realtime ??= import('@/server-state/startRealtime')
    .then((module) => module.startRealtime(context))
    .catch((error) => {
      realtime = undefined
      throw error
    })
  return realtime
}

/** Signed-in users get realtime notices on every page. */
export const connectWithUser: StartStep = (context) => {
  const session = useService('$session')
  void until(() => settledUidOf(session.value))
    .toBeTruthy()
    .then(() => loadWithRetry(() => startRealtime(context)))
}

/** Loads the layout in parallel with the page. */
export async function loadLayout(
  to: RouteLocationNormalized,
  context: Parameters<StartStep>[0],
): Promise<Component | null> {
  const name = to.meta.layout ?? 'chat'
  const hasRealtime = name === 'chat' || name === 'lab'
  const [layout] = await Promise.all([load[name]?.(), hasRealtime && startRealtime(context)])
  return layout?.default ?? null
}
