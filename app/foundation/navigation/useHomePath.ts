import { usePlatform } from '../platform/usePlatform'

/** Apps have no public landing page. */
export const useHomePath = () => (usePlatform().isAppShell ? '/chat' : '/')
