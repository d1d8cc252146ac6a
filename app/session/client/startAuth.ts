import { type ShallowRef, shallowRef } from 'vue'
import { requireApiEndpoint } from '@/foundation/runtime/runtimeConfig'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { provideService } from '@/foundation/runtime/services'
import { readSession } from '../state/readSession'
import type { SessionSnapshot } from '../state/sessionSnapshot'
import { AccessTokenManager, jwtPayload } from './accessTokenManager'
import { type AppAuthClient, createAppAuthClient } from './createAppAuthClient'

declare module '@/foundation/runtime/services' {
  interface AppServices {
    $authClient: AppAuthClient
    $accessTokenManager: AccessTokenManager
    /** The last session read. Components use `useAuthState`. */
    $session: Readonly<ShallowRef<SessionSnapshot>>
  }
}

export const startAuth: StartStep = () => {
  const client = createAppAuthClient(requireApiEndpoint())
  const session = shallowRef<SessionSnapshot>(client.$store.atoms.session!.get())
  client.$store.atoms.session!.subscribe((snapshot: SessionSnapshot) => {
    const isReadable = !snapshot.data || Boolean(snapshot.data.user?.uid)
    // Something else has answered, like the sign-in page of a public network.
    session.value = isReadable ? snapshot : { ...snapshot, data: session.value.data, error: {} }
  })
  provideService('$authClient', client)
  provideService('$session', session)
  provideService(
    '$accessTokenManager',
    new AccessTokenManager(async () => {
      const response = await client.token()
      const uid = session.value.data?.user.uid
      // Another tab has signed in somebody else, and this one didn't hear of it.
      if (uid && response.data && jwtPayload(response.data.token).sub !== uid) await readSession()
      return response
    }),
  )
}
