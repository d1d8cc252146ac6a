import { type Component, shallowRef } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'

const load: Record<string, () => Promise<{ default: Component }>> = {
  chat: () => import('./ChatLayout.vue'),
  'standalone-wide': () => import('./StandaloneWideLayout.vue'),
  lab: () => import('./LabLayout.vue'),
}

/** The frame of the page that is open; null where a page stands alone. */
export const currentLayout = shallowRef<Component | null>(null)

/** Loaded with the page itself, so that neither is shown without the other. */
export async function loadLayout(to: RouteLocationNormalized): Promise<Component | null> {
  const layout = load[to.meta.layout ?? 'chat']
  return layout ? (await layout()).default : null
}
