import { onScopeDispose } from 'vue'
import {
  isNavigationFailure,
  NavigationFailureType,
  type RouteLocationNormalized,
  useRouter,
} from 'vue-router'

/** Listens for links to the page that is open already, such as "New chat" in a new chat. */
export function onRepeatedNavigation(listener: (to: RouteLocationNormalized) => void) {
  const stop = useRouter().afterEach((to, _from, failure) => {
    if (isNavigationFailure(failure, NavigationFailureType.duplicated)) listener(to)
  })
  onScopeDispose(stop)
}
