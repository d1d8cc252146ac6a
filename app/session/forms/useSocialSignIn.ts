import { useService } from '@/foundation/runtime/services'
import { markHandoffSignIn } from '../handoff/handoffSignIn'
import { authRequest } from '../requests/authRequest'
import { useAuthAction } from '../requests/useAuthAction'
import { setPendingLoginMethod } from './lastLoginMethod'
import { useAuthPageHelpers } from './useAuthPageHelpers'

export type SocialProvider = 'google' | 'github'

const PROVIDER_IDS: Record<SocialProvider, string> = { google: 'google-zorvan', github: 'github-zorvan' }

/** On success the browser is redirected to the provider. */
export function useSocialSignIn(page: 'sign-in' | 'sign-up') {
  const client = useService('$authClient')
  const { handoffQuery, socialRedirectUrls } = useAuthPageHelpers()
  const action = useAuthAction()

  async function continueWith(provider: SocialProvider) {
    if (action.pending.value) return
    setPendingLoginMethod(provider)
    await action.run(async () => {
      const addresses = socialRedirectUrls(`/auth/${page}`)
      const newUser = page === 'sign-up' ? { newUserCallbackURL: addresses.callbackURL } : {}
      if (handoffQuery.value) markHandoffSignIn(handoffQuery.value.state)
      return authRequest((signal) =>
        client.signIn.social({
          provider: PROVIDER_IDS[provider] as 'google',
          ...addresses,
          ...newUser,
          fetchOptions: { signal },
        }),
      )
    })
    if (!action.succeeded.value) setPendingLoginMethod(undefined)
  }

  return { ...action, continueWith }
}
