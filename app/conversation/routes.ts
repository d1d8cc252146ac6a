import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  {
    path: '/chat/:id?',
    name: 'chat-id',
    component: () => import('./ChatPage.vue'),
    meta: { guards: ['auth'] },
  },
  {
    path: '/shared/chat/:id',
    name: 'shared-conversation',
    component: () => import('./share/SharedConversationPage.vue'),
    meta: { layout: 'standalone-wide', title: 'shared-conversation', footer: false },
  },
]
