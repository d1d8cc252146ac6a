import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { usePlatform } from '../platform/usePlatform'

/** `/desktop-auth` is another address of the sign-in handoff. */
export const isAuthPage = (path: string) => /^\/(auth|desktop-auth)(\/|$)/i.test(path)

const LEGAL_PAGE = /^\/(tos|privacy-policy|account-deletion)(\/|$)/i

/** Whether banners and tours may show on the current page. */
export function useIsInsideApp() {
  const route = useRoute()
  const { isAppShell } = usePlatform()
  return computed(() => !isAuthPage(route.path) && (isAppShell || !LEGAL_PAGE.test(route.path)))
}
