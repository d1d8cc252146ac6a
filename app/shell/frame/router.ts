import { createRouter, createWebHistory, type RouteRecordRaw } from 'vue-router'

const rooms = import.meta.glob<{ routes: RouteRecordRaw[] }>(
  ['/app/*/routes.ts', '/app/shell/frame/routes.ts'],
  {
    eager: true,
  },
)

export function createAppRouter() {
  const router = createRouter({
    history: createWebHistory(),
    routes: Object.values(rooms).flatMap((room) => room.routes),
  })

  router.beforeEach(async (to, from) => {
    for (const guard of to.meta.guards ?? []) {
      const run = typeof guard === 'string' ? await namedGuard(guard) : guard
      const answer = await run(to, from)
      if (answer !== undefined && answer !== true) return answer
    }
  })
  return router
}

/** Loaded on first use. */
async function namedGuard(name: 'auth' | 'guest') {
  const { authGuard, guestGuard } = await import('../../session/guards')
  return name === 'auth' ? authGuard : guestGuard
}
