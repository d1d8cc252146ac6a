import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  {
    path: '/invitation',
    name: 'invitation',
    component: () => import('./invitation/InvitationPage.vue'),
    meta: { layout: 'standalone-wide', title: 'invitation' },
  },
]
