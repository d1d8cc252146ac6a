import type { StartStep } from '../shell/foundation/StartStep'

export const startAuthHandoff: StartStep = () => {}
