import { useService } from '@/foundation/runtime/services'
import { authRequest } from '../requests/authRequest'
import { useAuthAction } from '../requests/useAuthAction'
import { readSession, unlessItWorked } from '../state/readSession'
import { useAuthPageHelpers } from './useAuthPageHelpers'

/** Shared, since the page that starts it leads to the one that shows how it went. */
const sending = useAuthAction()

/** Sends a new verification code, which invalidates the previous one. */
export function useSendVerificationCode() {
  const client = useService('$authClient')

  const sendCode = (email: string) =>
    sending.run(() =>
      authRequest((signal) =>
        client.emailOtp.sendVerificationOtp({ email, type: 'email-verification', fetchOptions: { signal } }),
      ),
    )

  return { ...sending, sendCode }
}

export function useVerifyEmail() {
  const client = useService('$authClient')
  const { invalidateProfile } = useAuthPageHelpers()
  const action = useAuthAction()

  const verifyEmail = (email: string, otp: string) =>
    action.run(async () => {
      const request = authRequest((signal) =>
        client.emailOtp.verifyEmail({ email, otp, fetchOptions: { signal } }),
      )
      await unlessItWorked(request, (user) => user?.email === email.toLowerCase() && user.emailVerified)
      await Promise.all([readSession(), invalidateProfile()])
    })

  return { ...action, verifyEmail }
}
