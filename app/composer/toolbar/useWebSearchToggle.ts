import { usePreference } from '@/foundation/preferences/preferences'

export function useWebSearchToggle() {
  const value = usePreference('composerWebSearch')
  return {
    value,
    block: null,
    toggle() {
      value.value = !value.value
    },
  }
}
