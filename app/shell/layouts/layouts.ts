import { until } from '@vueuse/core'
import { type Component, shallowRef } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { untilLoaded } from '@/foundation/loading/untilLoaded'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { useService } from '@/foundation/runtime/services'
import { settledUidOf } from '@/session/state/sessionSnapshot'

const load: Record<string, () => Promise<{ default: Component }>> = {
  chat: () => import('./ChatLayout.vue'),
  'standalone-wide': () => import('./StandaloneWideLayout.vue'),
  landing: () => import('@/site/layout/LandingLayout.vue'),
  lab: () => import('./LabLayout.vue'),
}

/** The frame of the page that is open; null where a page stands alone. */
export const currentLayout = shallowRef<Component | null>(null)

let realtime: Promise<void> | undefined

/** Visitors need no event channel; the chat opens it before anything there can listen to it. */
function startRealtime(context: Parameters<StartStep>[0]) {
  realtime ??= import('@/server-state/realtime/startRealtime')
    .then((module) => module.startRealtime(context))
    .catch((error) => {
      realtime = undefined
      throw error
    })
  return realtime
}

/** A signed-in person gets invitations and finished answers on every page. */
export const connectWithUser: StartStep = (context) => {
  const session = useService('$session')
  void until(() => settledUidOf(session.value))
    .toBeTruthy()
    .then(() => untilLoaded(() => startRealtime(context)))
}

/** Loaded with the page itself, so that neither is shown without the other. */
export async function loadLayout(
  to: RouteLocationNormalized,
  context: Parameters<StartStep>[0],
): Promise<Component | null> {
  const name = to.meta.layout ?? 'chat'
  const hasRealtime = name === 'chat' || name === 'lab'
  const [layout] = await Promise.all([load[name]?.(), hasRealtime && startRealtime(context)])
  return layout?.default ?? null
}
