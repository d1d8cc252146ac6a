import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  {
    path: '/chat/:id?',
    name: 'chat-id',
    component: () => import('./ChatPage.vue'),
    meta: { guards: ['auth'] },
  },
]
