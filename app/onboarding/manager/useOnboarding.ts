import { computed, effectScope } from 'vue'
import { productAnalyticsClient } from '@/foundation/analytics/productAnalyticsClient'
import { provideService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import { type CoachMarkManager, createCoachMarkManager } from './createCoachMarkManager'
import { useOpenSurfaces } from './suppression'

declare module '@/foundation/runtime/services' {
  interface AppServices {
    /** How lower rooms report what a person does. Absent until onboarding has loaded: use `findService`. */
    $onboarding: Pick<CoachMarkManager, 'recordAct' | 'recordTyping'>
  }
}

let shared: CoachMarkManager | undefined

/** The application's one coach-mark manager. Its warm-up counts from the first call, which needs a component. */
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
