import { useService } from '@/foundation/runtime/services'
import { useAuthAction } from '../requests/useAuthAction'
import { useBotCheckedRequest } from '../requests/useBotCheckedRequest'
import { requireSession } from '../state/readSession'
import { cleanAddress } from './formRules'
import { useAuthPageHelpers } from './useAuthPageHelpers'
import { requireFilled } from './validation'

export function useSignIn() {
  const client = useService('$authClient')
  const { invalidateProfile, navigateAfterAuthentication } = useAuthPageHelpers()
  const { request, ...botCheck } = useBotCheckedRequest('sign-in')
  const action = useAuthAction()

  const signInWithEmail = ({ email, password }: { email: string; password: string }) =>
    action.run(async () => {
      requireFilled([email, password], 'Email and password are required.')
      const data = await request((fetchOptions) =>
        client.signIn.email({ email: cleanAddress(email), password, rememberMe: true, fetchOptions }),
      )
      await requireSession()
      await invalidateProfile()
      await navigateAfterAuthentication()
      return data
    })

  return { ...action, ...botCheck, signInWithEmail }
}
