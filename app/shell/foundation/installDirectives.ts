import type { StartStep } from './StartStep'

export const installDirectives: StartStep = () => {}
