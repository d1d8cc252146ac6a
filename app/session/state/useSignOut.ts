import { shallowRef } from 'vue'
import { type RouteLocationRaw, useRouter } from 'vue-router'
import { useService } from '@/foundation/runtime/services'
import { authRequest } from '../requests/authRequest'
import { useAuthAction } from '../requests/useAuthAction'
import { unlessItWorked } from './readSession'
import { waitForSessionSettled } from './sessionSnapshot'
import { rememberSignOut } from './userDeparture'

/** Signs out and removes the user's data. Throws, without changing anything, if the request fails. */
export async function signOutAndSettle() {
  const client = useService('$authClient')
  const uid = useService('$session').value.data?.user.uid ?? ''
  rememberSignOut(uid)
  const request = authRequest((signal) => client.signOut({ fetchOptions: { signal } }))
  const data = await unlessItWorked(request, (user) => !user).catch((error) => {
    rememberSignOut(null)
    throw error
  })
  useService('$accessTokenManager').clear()
  await useService('$sessionTeardown').purgeUser(uid)
  await waitForSessionSettled(client.$store.atoms.session!)
  return data
}

/** True until navigation, to suppress the sign-in prompt. */
export const isSigningOut = shallowRef(false)

export function useSignOut() {
  const router = useRouter()
  const action = useAuthAction()
  const signOut = (nextPage: RouteLocationRaw = '/auth/sign-in') =>
    action.run(async () => {
      isSigningOut.value = true
      try {
        const result = await signOutAndSettle()
        await router.replace(nextPage)
        return result
      } finally {
        isSigningOut.value = false
      }
    })
  return { ...action, signOut }
}
