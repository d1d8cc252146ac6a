import { type AsyncComponentLoader, type Component, defineAsyncComponent, ref } from 'vue'
import { lateTextsLoaded } from './lateTexts'
import { loadWithRetry } from './loadWithRetry'

/** The number of visible components whose code has failed to load. */
export const missingComponents = ref(0)

/** Loads a component with its texts. */
export async function loadComponent<T>(load: () => Promise<T>, onMissing?: () => void) {
  const loaded = await loadWithRetry(load, onMissing)
  await lateTextsLoaded()
  return loaded
}

/** A late component that isn't counted in `missingComponents`. */
export const backgroundComponent = <T extends Component>(load: AsyncComponentLoader<T>): T =>
  defineAsyncComponent<T>(() => loadComponent(load))

/** A component that loads when first shown. If loading fails, it is retried until it succeeds. */
export function lateComponent<T extends Component>(load: AsyncComponentLoader<T>): T {
  return defineAsyncComponent<T>(async () => {
    let hasFailed = false
    const loaded = await loadComponent(load, () => {
      if (!hasFailed) missingComponents.value++
      hasFailed = true
    })
    if (hasFailed) missingComponents.value--
    return loaded
  })
}
