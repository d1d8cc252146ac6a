import { type ShallowRef, shallowRef } from 'vue'
import { requireApiEndpoint } from '../shell/foundation/runtimeConfig'
import type { StartStep } from '../shell/foundation/StartStep'
import { provideService } from '../shell/foundation/services'
import { AccessTokenManager } from './client/accessTokenManager'
import { type AppAuthClient, createAppAuthClient } from './client/createAppAuthClient'
import type { SessionSnapshot } from './sessionSnapshot'

declare module '../shell/foundation/services' {
  interface AppServices {
    $authClient: AppAuthClient
    $accessTokenManager: AccessTokenManager
    /** Who is signed in, as last read. Components use `useAuthState`. */
    $session: Readonly<ShallowRef<SessionSnapshot>>
  }
}

export const startAuth: StartStep = () => {
  const client = createAppAuthClient(requireApiEndpoint())
  const session = shallowRef<SessionSnapshot>(client.$store.atoms.session!.get())
  client.$store.atoms.session!.subscribe((snapshot: SessionSnapshot) => {
    session.value = snapshot
  })
  provideService('$authClient', client)
  provideService('$accessTokenManager', new AccessTokenManager(() => client.token()))
  provideService('$session', session)
}
