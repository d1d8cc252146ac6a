import { useRouter } from 'vue-router'
import { useService } from '@/foundation/runtime/services'
import { useAuthAction } from '../forms/useAuthAction'
import { signedOutPath } from '../guards/signedOutPath'
import { waitForSessionSettled } from './sessionSnapshot'
import { announceOwner, rememberSignOut } from './userDeparture'

/** Signs out and leaves nothing of the person behind; a refused sign-out changes nothing and throws. */
export async function signOutAndSettle() {
  const client = useService('$authClient')
  const uid = useService('$session').value.data?.user.uid ?? ''
  rememberSignOut(uid)
  const { data, error } = await client.signOut().catch((error: unknown) => ({ data: null, error }))
  if (error) {
    rememberSignOut(null)
    throw error
  }
  useService('$accessTokenManager').clear()
  await useService('$sessionTeardown').purgeUser(uid)
  await waitForSessionSettled(client.$store.atoms.session!)
  announceOwner('')
  return data
}

export function useSignOut() {
  const router = useRouter()
  const action = useAuthAction()
  const signOut = () =>
    action.run(async () => {
      const result = await signOutAndSettle()
      await router.replace(signedOutPath())
      return result
    })
  return { ...action, signOut }
}
