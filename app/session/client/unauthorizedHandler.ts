import { AuthSessionExpiredError, AuthSynchronizationError } from '../requests/authErrors'
import type { SessionSnapshot } from '../state/sessionSnapshot'

interface UnauthorizedHandlerDependencies {
  discardAccessToken: () => void
  hasLiveSession: () => Promise<boolean>
  expireSession: () => Promise<void>
}

/** True while a 401 is being checked; the session watcher then doesn't redirect. */
export const refusal = { isHandled: false }

/**
 * Handles a 401: checks once, for all requests refused together, whether the session has ended. Always
 * throws.
 */
export function createUnauthorizedHandler(dependencies: UnauthorizedHandlerDependencies) {
  let running: Promise<never> | undefined

  async function judge(refused: unknown): Promise<never> {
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
    if (live) throw new AuthSynchronizationError(refused)
    await dependencies.expireSession()
    throw new AuthSessionExpiredError(refused)
  }

  return (error: unknown): Promise<never> => {
    refusal.isHandled = true
    running ??= judge(error).finally(() => {
      running = undefined
      refusal.isHandled = false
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
