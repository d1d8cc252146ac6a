import type { RouteRecordRaw } from 'vue-router'

export const routes: RouteRecordRaw[] = [
  { path: '/', redirect: '/chat' },
  { path: '/shell', name: 'shell-root', redirect: '/chat' },
  // The error page shows in place of the whole application.
  {
    path: '/:missing(.*)*',
    name: 'missing',
    component: { render: () => null },
    meta: { layout: 'none', goBackSkip: true },
  },
]
