import { type AsyncComponentLoader, type Component, defineAsyncComponent, ref } from 'vue'
import { lateTextsLoaded } from '../i18n/lateTexts'
import { untilLoaded } from './untilLoaded'

/** How many components are waited for although their code has failed to load. */
export const missingComponents = ref(0)

/** A late component that nobody waits for, so nobody is told while its code is missing. */
export function backgroundComponent<T extends Component>(load: AsyncComponentLoader<T>): T {
  return defineAsyncComponent<T>(async () => {
    const loaded = await untilLoaded(load)
    await lateTextsLoaded()
    return loaded
  })
}

/** A component that loads when it is first shown. Should its code not come, it appears as soon as it does. */
export function lateComponent<T extends Component>(load: AsyncComponentLoader<T>): T {
  return defineAsyncComponent<T>(async () => {
    let hasFailed = false
    const loaded = await untilLoaded(load, () => {
      if (!hasFailed) missingComponents.value++
      hasFailed = true
    })
    if (hasFailed) missingComponents.value--
    await lateTextsLoaded()
    return loaded
  })
}
