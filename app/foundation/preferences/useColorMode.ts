import { useMediaQuery } from '@vueuse/core'
import { computed, type Ref, ref, watch, watchEffect } from 'vue'
import { deviceStorage } from './storage'

type ColorModePreference = 'system' | 'light' | 'dark'

const COLOR_MODE_KEY = 'ombrix-color-mode'

let preference: Ref<ColorModePreference> | undefined
const systemIsLight = useMediaQuery('(prefers-color-scheme: light)')
/** High-contrast themes bring their own colours, and logos must match them. */
const hasForcedColors = useMediaQuery('(forced-colors: active)')

/** `preference` is the setting, `value` the resulting mode. */
export function useColorMode() {
  preference ??= startColorMode()
  const chosen = preference
  return {
    preference: chosen,
    value: computed(() => resolve(chosen.value)),
    toggleColorMode() {
      chosen.value = resolve(chosen.value) === 'dark' ? 'light' : 'dark'
    },
  }
}

function startColorMode() {
  const stored = deviceStorage.read(COLOR_MODE_KEY)
  const chosen = ref<ColorModePreference>(stored === 'light' || stored === 'dark' ? stored : 'system')
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === COLOR_MODE_KEY)
      chosen.value = newValue === 'light' || newValue === 'dark' ? newValue : 'system'
  })
  watchEffect(() => {
    const mode = resolve(chosen.value)
    document.documentElement.classList.toggle('light', mode === 'light')
    document.documentElement.classList.toggle('dark', mode === 'dark')
    if (deviceStorage.read(COLOR_MODE_KEY) !== chosen.value) deviceStorage.write(COLOR_MODE_KEY, chosen.value)
  })
  watch(() => resolve(chosen.value), finishTransitions, { flush: 'post' })
  return chosen
}

/** Switching the mode starts all colour transitions at once, which is slow. */
function finishTransitions() {
  for (const animation of document.getAnimations?.() ?? []) {
    if (animation instanceof CSSTransition) animation.finish()
  }
}

const resolve = (chosen: ColorModePreference): 'light' | 'dark' =>
  chosen === 'system' || hasForcedColors.value ? (systemIsLight.value ? 'light' : 'dark') : chosen
