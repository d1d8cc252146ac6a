import { mayHaveWorked } from '@api/ClientError'
import { useRouter } from 'vue-router'
import { useService } from '@/foundation/runtime/services'
import { useAuthAction } from '../requests/useAuthAction'
import { useBotCheckedRequest } from '../requests/useBotCheckedRequest'
import { requireSession } from '../state/readSession'
import { cleanAddress } from './formRules'
import { trackRegistration } from './trackRegistration'
import { useAuthPageHelpers } from './useAuthPageHelpers'
import { useSendVerificationCode } from './useEmailVerification'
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
  const { sendCode } = useSendVerificationCode()
  const action = useAuthAction()

  /** After a lost response. Signing up again would be refused, and the address's owner would get a mail. */
  let mayExist = false

  async function openAccount(name: string, email: string, password: string) {
    if (mayExist) {
      const existing = await request((fetchOptions) =>
        client.signIn.email({ email, password, rememberMe: true, fetchOptions }),
      ).catch((error) => {
        if (error.status !== 401) throw error
      })
      if (existing) return existing
    }
    return request((fetchOptions) => {
      mayExist = true
      return client.signUp.email({ name, email, password, fetchOptions })
    }).catch((error) => {
      mayExist &&= mayHaveWorked(error)
      throw error
    })
  }

  const signUpWithEmail = ({ password, confirmPassword, ...person }: NewAccount) =>
    action.run(async () => {
      const name = person.name.trim()
      const email = cleanAddress(person.email)
      requireFilled([name, email], 'Name and email are required.')
      requireNewPassword(password, confirmPassword)
      const data = await openAccount(name, email, password)
      await requireSession()
      // Before navigating: the next URL contains the e-mail address, which the tags must not get.
      trackRegistration(data?.user.id)
      await invalidateProfile()
      // The verification page tells whether it was sent.
      void sendCode(email)
      await router.replace({
        path: '/auth/verify-email',
        query: { email, returnTo: returnTo.value, ...handoffQuery.value },
      })
      return data
    })

  return { ...action, ...botCheck, signUpWithEmail }
}
