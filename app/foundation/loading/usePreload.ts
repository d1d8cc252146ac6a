import { onMounted } from 'vue'
import { rememberLoaded } from './lateComponent'
import { pageSettled } from './pageSettled'

/** Loads what should open at once later. If that fails, it loads when it is needed. */
export const usePreload = (load: () => Promise<unknown>) =>
  onMounted(() =>
    pageSettled()
      .then(load)
      .then((loaded) => rememberLoaded(load, loaded))
      .catch(() => {}),
  )
