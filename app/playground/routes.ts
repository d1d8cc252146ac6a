import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  {
    path: '/playground/answer',
    component: () => import('./answer/AnswerPage.vue'),
    meta: { layout: 'none' },
  },
]
