import { usePlatform } from '../platform/usePlatform'
import { runtimeConfig } from '../runtime/runtimeConfig'
import { useLocale } from './i18n'

/** Addresses to hand out: they open in the language of the person who shared them. */
export function useAbsoluteLocaleUrl() {
  const { code } = useLocale()
  return (path = '/') => {
    const origin = usePlatform().isNativeShell ? runtimeConfig().WEB_ENDPOINT : location.origin
    return new URL(`/${code.value}${path}`, origin).href
  }
}
