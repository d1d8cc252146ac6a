import type { RouteRecordRaw } from 'vue-router'

/** One route for all benches: their list is no part of the product's first load. */
export const routes: RouteRecordRaw[] = [
  {
    path: '/playground/:page?',
    component: () => import('./frame/PlaygroundOutlet.vue'),
    meta: { layout: 'none', guards: [async (to) => (await import('./frame/loadBench')).loadBench(to)] },
  },
]
