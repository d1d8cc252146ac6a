import { usePlatform } from '../platform/usePlatform'

/** In an app there is no public site to come home to. */
export const useHomePath = () => (usePlatform().isAppShell ? '/chat' : '/')
