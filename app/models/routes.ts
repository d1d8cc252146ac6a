import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  {
    path: '/models/:name(.*)*',
    name: 'models',
    component: () => import('./public-page/ModelsPage.vue'),
    meta: { layout: 'standalone-wide', title: 'page.models.title', overlayInPath: true },
  },
]
