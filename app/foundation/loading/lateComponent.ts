import { type AsyncComponentLoader, type Component, defineAsyncComponent, ref } from 'vue'
import { lateTextsLoaded } from './lateTexts'
import { loadWithRetry } from './loadWithRetry'

/** The number of visible components whose code has failed to load. */
export const missingComponents = ref(0)

/** A late component that isn't counted in `missingComponents`. */
export function backgroundComponent<T extends Component>(load: AsyncComponentLoader<T>): T {
  return defineAsyncComponent<T>(async () => {
    const loaded = await loadWithRetry(load)
    await lateTextsLoaded()
    return loaded
  })
}

/** A component that loads when first shown. If loading fails, it is retried until it succeeds. */
export function lateComponent<T extends Component>(load: AsyncComponentLoader<T>): T {
  return defineAsyncComponent<T>(async () => {
    let hasFailed = false
    const loaded = await loadWithRetry(load, () => {
      if (!hasFailed) missingComponents.value++
      hasFailed = true
    })
    if (hasFailed) missingComponents.value--
    await lateTextsLoaded()
    return loaded
  })
}

let loadingDialogs = 0
export const isDialogLoading = () => loadingDialogs > 0

/** Enter would send the text as a message, and a space would press the button that opened the dialog again. */
function ignoreWhileLoading(event: KeyboardEvent) {
  const { key, keyCode, shiftKey, target } = event
  const isPress =
    key === ' ' ? (target as Element).matches('button') : key === 'Enter' && keyCode !== 229 && !shiftKey
  if (isPress) event.preventDefault()
}

/** A late dialog, form or picker. What is typed while it loads is meant for it, not for the composer. */
export const lateDialog = <T extends Component>(load: AsyncComponentLoader<T>): T =>
  lateComponent<T>(async () => {
    if (!loadingDialogs++) addEventListener('keydown', ignoreWhileLoading, true)
    try {
      const loaded = await load()
      await lateTextsLoaded()
      return loaded
    } finally {
      if (!--loadingDialogs) removeEventListener('keydown', ignoreWhileLoading, true)
    }
  })
