import { useService } from '@/foundation/runtime/services'
import { authRequest } from '../forms/authRequest'
import { useAuthAction } from '../forms/useAuthAction'
import { useAuthPageHelpers } from '../forms/useAuthPageHelpers'
import { readSession } from '../state/readSession'

/** Sends a new verification code, which invalidates the previous one. */
export function useSendVerificationCode() {
  const client = useService('$authClient')
  const action = useAuthAction()

  const sendCode = (email: string) =>
    action.run(() =>
      authRequest((signal) =>
        client.emailOtp.sendVerificationOtp({ email, type: 'email-verification', fetchOptions: { signal } }),
      ),
    )

  return { ...action, sendCode }
}

export function useVerifyEmail() {
  const client = useService('$authClient')
  const { invalidateProfile } = useAuthPageHelpers()
  const action = useAuthAction()

  const verifyEmail = (email: string, otp: string) =>
    action.run(async () => {
      await authRequest((signal) => client.emailOtp.verifyEmail({ email, otp, fetchOptions: { signal } }))
      await Promise.all([readSession(), invalidateProfile()])
    })

  return { ...action, verifyEmail }
}
