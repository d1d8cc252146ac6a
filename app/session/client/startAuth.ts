import { type ShallowRef, shallowRef } from 'vue'
import { requireApiEndpoint } from '@/foundation/runtime/runtimeConfig'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { provideService } from '@/foundation/runtime/services'
import type { SessionSnapshot } from '../state/sessionSnapshot'
import { AccessTokenManager } from './accessTokenManager'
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
    session.value = snapshot
  })
  provideService('$authClient', client)
  provideService('$accessTokenManager', new AccessTokenManager(() => client.token()))
  provideService('$session', session)
}
