import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  { path: '/', redirect: '/chat' },
  {
    path: '/:missing(.*)*',
    name: 'missing',
    component: () => import('./ErrorPage.vue'),
    meta: { layout: 'none' },
  },
]
