import { ClientError } from '@api/ClientError'
import { checkCaller, createOmbrixClient, type OmbrixClient } from '@api/client'
import { localeCode } from '@/foundation/i18n/i18n'
import { requireApiEndpoint, runtimeConfig } from '@/foundation/runtime/runtimeConfig'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { provideService, useService } from '@/foundation/runtime/services'
import { AuthControllerError } from '../requests/authErrors'
import { isAuthPath } from '../return-path/safeReturnPath'
import { readLastConfirmedUid } from '../state/optimisticIdentity'
import { readSession } from '../state/readSession'
import { classifySession } from '../state/sessionSnapshot'
import { useAuthState } from '../state/useAuthState'
import { createUnauthorizedHandler, isSessionLive } from './unauthorizedHandler'

declare module '@/foundation/runtime/services' {
  interface AppServices {
    $api: OmbrixClient
    /** For usage and balance, which may have another endpoint. */
    $financial: OmbrixClient
  }
}

export const startApi: StartStep = ({ router }) => {
  const tokens = useService('$accessTokenManager')
  const session = useService('$session')
  const { uid } = useAuthState()

  const onUnauthorized = createUnauthorizedHandler({
    discardAccessToken: () => tokens.clear(),
    async hasLiveSession() {
      await readSession()
      return isSessionLive(session.value)
    },
    async expireSession() {
      await useService('$sessionTeardown').expireSession()
      const { path, fullPath } = router.currentRoute.value
      if (!isAuthPath(path)) await router.push({ path: '/auth/sign-in', query: { returnTo: fullPath } })
    },
  })
  const createClient = (baseUrl: string) =>
    createOmbrixClient({
      baseUrl,
      withCredentials: true,
      knowsRepeats: runtimeConfig().API_KNOWS_REPEATS,
      getCaller: () => uid.value,
      getHeaders: () => ({ locale: localeCode.value }),
      getAccessToken: async (options) => {
        if (!options.forceRefresh && classifySession(session.value) === 'absent') return null
        const token = await tokens.getToken(options).catch(withoutToken)
        // Another tab may have signed in somebody else, whose token this is. This one hears of it later.
        checkCaller(uid.value, readLastConfirmedUid() || uid.value)
        return token
      },
      onUnauthorized,
      onChange: useService('$followChange'),
    })
  provideService('$api', createClient(requireApiEndpoint()))
  provideService('$financial', createClient(runtimeConfig().FINANCIAL_ENDPOINT || requireApiEndpoint()))
}

/** Null when signed out. Failures that pass are rethrown, since a call without a token would end the session. */
function withoutToken(error: unknown) {
  if (!(error instanceof AuthControllerError)) throw new ClientError('network', 'network', { cause: error })
  if (error.code !== 'TOKEN_UNAVAILABLE') throw error
  const { status = 0 } = (error.cause ?? {}) as { status?: number }
  if (status === 429 || status >= 500)
    throw new ClientError('http', `http-${status}`, { status, cause: error })
  return null
}
