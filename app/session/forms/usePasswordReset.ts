import { computed } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useAbsoluteLocaleUrl } from '@/foundation/i18n/useAbsoluteLocaleUrl'
import { SITE_ROUTES } from '@/foundation/navigation/siteLinks'
import { useService } from '@/foundation/runtime/services'
import { authRequest } from '../requests/authRequest'
import { useAuthAction } from '../requests/useAuthAction'
import { useBotCheckedRequest } from '../requests/useBotCheckedRequest'
import { cleanAddress } from './formRules'
import { requireFilled, requireNewPassword } from './validation'

/** Requests a reset e-mail. The response is the same for unknown addresses. */
export function useForgotPassword() {
  const client = useService('$authClient')
  const absoluteLocaleUrl = useAbsoluteLocaleUrl()
  const { request, ...botCheck } = useBotCheckedRequest('password-reset')
  const action = useAuthAction()

  const requestReset = (address: string) =>
    action.run(async () => {
      const email = cleanAddress(address)
      requireFilled([email], 'Email is required.')
      const redirectTo = absoluteLocaleUrl(SITE_ROUTES.resetPassword)
      return request((fetchOptions) => client.requestPasswordReset({ email, redirectTo, fetchOptions }))
    })

  return { ...action, ...botCheck, requestReset }
}

export function useResetPassword() {
  const client = useService('$authClient')
  const route = useRoute()
  const router = useRouter()
  const action = useAuthAction()
  const token = computed(() => (typeof route.query.token === 'string' ? route.query.token : ''))

  const resetPassword = (newPassword: string, confirmation: string) =>
    action.run(async () => {
      requireFilled([token.value], 'The password-reset token is missing.')
      requireNewPassword(newPassword, confirmation)
      await authRequest((signal) =>
        client.resetPassword({ newPassword, token: token.value, fetchOptions: { signal } }),
      )
      await router.push('/auth/sign-in')
    })

  return { ...action, token, resetPassword }
}
