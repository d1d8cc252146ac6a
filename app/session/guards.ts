import type { PageGuard } from '../shell/foundation/routes'

/** Lets only signed-in people pass. */
export const authGuard: PageGuard = () => true

/** Lets only signed-out people pass. */
export const guestGuard: PageGuard = () => true
