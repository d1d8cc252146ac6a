import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { usePlatform } from '../platform/usePlatform'

const AUTH_PAGE = /^\/(auth|desktop-auth)(\/|$)/i
const LEGAL_PAGE = /^\/(tos|privacy-policy|account-deletion)(\/|$)/i

/** Whether the open page is one where banners and tours may speak up. */
export function useIsInsideApp() {
  const route = useRoute()
  const { isAppShell } = usePlatform()
  return computed(() => !AUTH_PAGE.test(route.path) && (isAppShell || !LEGAL_PAGE.test(route.path)))
}
