import { useService } from '@/foundation/runtime/services'
import { onOwnerChange } from '@/session/state/userDeparture'
import { createSupportDesk, type SupportDesk } from './createSupportDesk'
import { createSupportFeature } from './supportFeature'
import { withPlayedOutage } from './supportFeatureDouble'

let desk: SupportDesk | undefined

onOwnerChange(() => desk?.resetSession())

/** The application's one support desk. It loads with the support overlay. */
export function useSupportDesk() {
  desk ??= createSupportDesk(withPlayedOutage(createSupportFeature(useService('$api'))))
  return desk
}
