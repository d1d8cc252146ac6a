import { computed } from 'vue'
import { usePreference } from '@/foundation/preferences/preferences'
import { resolveCodeTheme } from './codeThemes'

/** The code themes that the person chose for dark and for light mode. */
export function useCodeTheme() {
  const darkTheme = usePreference('codeThemeDark')
  const lightTheme = usePreference('codeThemeLight')
  const resolvedDark = computed(() => resolveCodeTheme(darkTheme.value, 'dark'))
  const resolvedLight = computed(() => resolveCodeTheme(lightTheme.value, 'light'))
  const theme = computed(() => ({ light: resolvedLight.value, dark: resolvedDark.value }))
  return { darkTheme, lightTheme, resolvedDark, resolvedLight, theme }
}
