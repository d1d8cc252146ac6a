import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { installPendingRouteChange, isRouteChangePending, markRouteChangeStart } from './pendingRouteChange'

test('a guard that redirects to the open page leaves no route change pending', async () => {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/chat', component: {} },
      { path: '/sign-in', component: {}, beforeEnter: () => '/chat' },
    ],
  })
  router.beforeEach(markRouteChangeStart)
  await installPendingRouteChange({ app: createApp({}), router })
  await router.push('/chat')
  await router.push('/sign-in')
  expect(isRouteChangePending()).toBe(false)
})
