import { computed } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useService } from '@/foundation/runtime/services'
import { parseHandoffParams } from '../handoff/handoffProtocol'
import { markHandoffSignIn } from '../handoff/handoffSignIn'
import { absoluteUrl, safeReturnPath } from '../return-path/safeReturnPath'

export type AuthPage = 'sign-in' | 'sign-up' | 'forgot-password'

/** Links and redirects of the auth pages. */
export function useAuthPageHelpers() {
  const route = useRoute()
  const router = useRouter()
  const returnTo = computed(() => safeReturnPath(route.query.returnTo, '/chat'))
  const handoffQuery = computed(() => parseHandoffParams(route.query))

  /** Keeps the query, except for what is specific to this page. */
  function authPageLink(page: AuthPage) {
    const { page: _page, token: _token, error: _error, ...query } = route.query
    return { path: `/auth/${page}`, query }
  }

  async function navigateAfterAuthentication() {
    const handoff = handoffQuery.value
    if (!handoff) return router.replace(returnTo.value)
    markHandoffSignIn(handoff.state)
    return router.replace({ path: '/auth/handoff', query: { ...handoff, prompt: 'continue' } })
  }

  /** Where a social provider sends the browser back to. */
  function socialRedirectUrls(errorPath: string) {
    const handoff = handoffQuery.value
    return handoff
      ? {
          callbackURL: withQuery('/auth/handoff', { ...handoff, prompt: 'continue' }),
          errorCallbackURL: withQuery(errorPath, { ...handoff }),
        }
      : {
          callbackURL: absoluteUrl(returnTo.value),
          errorCallbackURL: withQuery(errorPath, { returnTo: returnTo.value }),
        }
  }

  const invalidateProfile = () =>
    useService('$queryClient').invalidateQueries({ queryKey: ['user', 'profile'] })

  return {
    returnTo,
    handoffQuery,
    authPageLink,
    navigateAfterAuthentication,
    socialRedirectUrls,
    invalidateProfile,
  }
}

function withQuery(path: string, query: Record<string, string>) {
  const url = new URL(absoluteUrl(path))
  for (const [name, value] of Object.entries(query)) url.searchParams.set(name, value)
  return url.href
}
