import { usePreference } from '../shell/foundation/preferences'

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
