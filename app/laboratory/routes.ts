import type { RouteRecordRaw } from 'vue-router'
import { CONVERSATION_ROUTES } from '@/foundation/navigation/conversationRoutes'

export const routes: RouteRecordRaw[] = [
  {
    path: '/laboratory/council/:id?',
    name: CONVERSATION_ROUTES.council,
    component: () => import('./council/CouncilPage.vue'),
    meta: { guards: ['auth'], layout: 'lab' },
  },
  {
    path: '/laboratory/agentic-research/:id?',
    name: CONVERSATION_ROUTES.research,
    component: () => import('./research/ResearchPage.vue'),
    meta: { guards: ['auth'], layout: 'lab' },
  },
]
