import { type AsyncComponentLoader, type Component, defineAsyncComponent, ref } from 'vue'
import { lateTextsLoaded } from './lateTexts'
import { loadWithRetry } from './loadWithRetry'
import { loadingComponents } from './pageSettled'

/** The number of visible components whose code has failed to load. */
export const missingComponents = ref(0)

/** What has loaded, by the function that loads it. */
const loadedBy = new WeakMap<() => Promise<unknown>, unknown>()

/** Loads a component with its texts. */
export async function loadComponent<T>(load: () => Promise<T>, onMissing?: () => void) {
  return rememberLoaded(load, await loadWithRetry(load, onMissing))
}

export async function rememberLoaded<T>(load: () => Promise<T>, loaded: T) {
  await lateTextsLoaded()
  loadedBy.set(load, loaded)
  return loaded
}

/** Undefined until `load` has loaded it: an import takes a while even if its module is there. */
export const loadedComponent = <T>(load: () => Promise<T>) => loadedBy.get(load) as T | undefined

/** A late component that nobody waits for, neither the user nor `pageSettled`. */
export const backgroundComponent = <T extends Component>(load: AsyncComponentLoader<T>): T =>
  defineAsyncComponent<T>(() => loadComponent(load))

/** A component that loads when first shown. If loading fails, it is retried until it succeeds. */
export function lateComponent<T extends Component>(load: AsyncComponentLoader<T>): T {
  return defineAsyncComponent<T>(async () => {
    let hasFailed = false
    loadingComponents.value++
    const loaded = await loadComponent(load, () => {
      if (!hasFailed) missingComponents.value++
      hasFailed = true
    })
    loadingComponents.value--
    if (hasFailed) missingComponents.value--
    return loaded
  })
}
