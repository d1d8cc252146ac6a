/*
 * Declares the route of a single brain, whose page is loaded on demand.
 */
import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  {
    path: '/brains/:brainId',
    name: 'brains-brainId',
    component: () => import('./BrainPage.vue'),
    meta: { guards: ['auth'], layout: 'lab' },
  },
]
