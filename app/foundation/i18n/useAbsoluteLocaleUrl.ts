import { usePlatform } from '../platform/usePlatform'
import { runtimeConfig } from '../runtime/runtimeConfig'
import { useLocale } from './i18n'

/** Absolute URLs for sharing, with the locale of the current user. */
export function useAbsoluteLocaleUrl() {
  const { code } = useLocale()
  return (path = '/') => {
    const origin = usePlatform().isNativeShell ? runtimeConfig().WEB_ENDPOINT : location.origin
    return new URL(`/${code.value}${path}`, origin).href
  }
}
