import type { StartStep } from '../shell/foundation/StartStep'

export const startRealtime: StartStep = () => {}
