import { AuthSessionExpiredError, AuthSynchronizationError } from '../authErrors'
import type { SessionSnapshot } from '../sessionSnapshot'

interface UnauthorizedHandlerDependencies {
  discardAccessToken: () => void
  hasLiveSession: () => Promise<boolean>
  expireSession: () => Promise<void>
}

/** Finds out, once for all requests refused together, whether the session is out of step or over. Always throws. */
export function createUnauthorizedHandler(dependencies: UnauthorizedHandlerDependencies) {
  let running: Promise<never> | undefined

  async function judge(refusal: unknown): Promise<never> {
    dependencies.discardAccessToken()
    let live: boolean
    try {
      live = await dependencies.hasLiveSession()
    } catch (error) {
      throw new AuthSynchronizationError(
        error,
        'Unable to verify the authentication session after an API rejection.',
      )
    }
    if (live) throw new AuthSynchronizationError(refusal)
    await dependencies.expireSession()
    throw new AuthSessionExpiredError(refusal)
  }

  return (refusal: unknown): Promise<never> => {
    running ??= judge(refusal).finally(() => {
      running = undefined
    })
    return running
  }
}

export function isSessionLive(snapshot: SessionSnapshot) {
  if (snapshot.isPending || snapshot.isRefetching) {
    throw new Error('The authentication session refresh did not settle.')
  }
  if (!snapshot.error) return Boolean(snapshot.data)
  if (!snapshot.data && (snapshot.error.status ?? snapshot.error.statusCode) === 401) return false
  throw snapshot.error
}
