import { useRouter } from 'vue-router'
import { useService } from '@/foundation/runtime/services'
import { authRequest } from './authRequest'
import { trackRegistration } from './trackRegistration'
import { useAuthAction } from './useAuthAction'
import { useAuthPageHelpers } from './useAuthPageHelpers'
import { useBotCheckedRequest } from './useBotCheckedRequest'
import { requireFilled, requireNewPassword } from './validation'

export interface NewAccount {
  name: string
  email: string
  password: string
  confirmPassword: string
}

export function useSignUp() {
  const client = useService('$authClient')
  const router = useRouter()
  const { returnTo, handoffQuery, invalidateProfile } = useAuthPageHelpers()
  const { request, ...botCheck } = useBotCheckedRequest('sign-up')
  const action = useAuthAction()

  const signUpWithEmail = ({ password, confirmPassword, ...person }: NewAccount) =>
    action.run(async () => {
      const name = person.name.trim()
      const email = person.email.trim()
      requireFilled([name, email], 'Name and email are required.')
      requireNewPassword(password, confirmPassword)
      const data = await request((fetchOptions) =>
        client.signUp.email({ name, email, password, fetchOptions }),
      )
      // Before navigating: the next URL contains the e-mail address, which the tags must not get.
      trackRegistration(data?.user.id)
      await invalidateProfile()
      // The account exists, so a failed verification e-mail must not look like a failed sign-up.
      await authRequest((signal) =>
        client.emailOtp.sendVerificationOtp({ email, type: 'email-verification', fetchOptions: { signal } }),
      ).catch(() => undefined)
      await router.replace({
        path: '/auth/verify-email',
        query: { email, returnTo: returnTo.value, ...handoffQuery.value },
      })
      return data
    })

  return { ...action, ...botCheck, signUpWithEmail }
}
