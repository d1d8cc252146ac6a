import { computed, effectScope } from 'vue'
import { productAnalyticsClient } from '@/foundation/analytics/productAnalyticsClient'
import { provideService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import { type CoachMarkManager, createCoachMarkManager } from './createCoachMarkManager'
import { useOpenSurfaces } from './suppression'

declare module '@/foundation/runtime/services' {
  interface AppServices {
    /** Lets lower rooms report user actions. Undefined until onboarding has loaded: use `findService`. */
    $onboarding: Pick<CoachMarkManager, 'recordAct' | 'recordTyping'>
  }
}

let shared: CoachMarkManager | undefined

/** The shared coach-mark manager. Its warm-up starts with the first call, which must be in a component. */
export function useOnboarding(): CoachMarkManager {
  shared ??= effectScope(true).run(startManager)!
  return shared
}

function startManager() {
  const { user, isAuthenticated } = useAuthState()
  const manager = createCoachMarkManager({
    user: computed(() => (isAuthenticated.value ? user.value : undefined)),
    surfaces: useOpenSurfaces(),
    track: productAnalyticsClient.capture,
  })
  provideService('$onboarding', manager)
  return manager
}
