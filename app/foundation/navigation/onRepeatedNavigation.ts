import { onScopeDispose } from 'vue'
import { type RouteLocationNormalized, useRouter } from 'vue-router'

/** Listens for links to the page that is open already, such as "New chat" in a new chat. */
export function onRepeatedNavigation(listener: (to: RouteLocationNormalized) => void) {
  const stop = useRouter().afterEach((to, from) => {
    if (to.fullPath === from.fullPath) listener(to)
  })
  onScopeDispose(stop)
}
