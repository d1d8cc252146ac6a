import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  { path: '/playground/markdown', component: () => import('./MarkdownPage.vue'), meta: { layout: 'none' } },
  {
    path: '/playground/answer',
    component: () => import('./answer/AnswerPage.vue'),
    meta: { layout: 'none' },
  },
]
