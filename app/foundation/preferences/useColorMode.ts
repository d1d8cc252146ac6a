import { useMediaQuery } from '@vueuse/core'
import { computed, type Ref, watch, watchEffect } from 'vue'
import { createPreference, oneOf } from './preferences'

type ColorModePreference = 'system' | 'light' | 'dark'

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
  // Not among the preferences, since their reset keeps it.
  const chosen = createPreference(oneOf('ombrix-color-mode', ['system', 'light', 'dark']))
  watchEffect(() => {
    const mode = resolve(chosen.value)
    document.documentElement.classList.toggle('light', mode === 'light')
    document.documentElement.classList.toggle('dark', mode === 'dark')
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
