import { type Component, shallowRef } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import type { StartStep } from '@/foundation/runtime/StartStep'

const load: Record<string, () => Promise<{ default: Component }>> = {
  chat: () => import('./ChatLayout.vue'),
  'standalone-wide': () => import('./StandaloneWideLayout.vue'),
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
