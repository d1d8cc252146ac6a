import { whenever } from '@vueuse/core'
import { type Component, defineComponent, h, type Ref, ref, shallowRef } from 'vue'
import { loadComponent, loadedComponent } from '@/foundation/loading/lateComponent'
import LoadingDialog from './LoadingDialog.vue'

/**
 * A dialog, menu, picker or form that loads when it first opens, and stays mounted. Meanwhile another dialog takes what is
 * typed, and can be closed, so that nothing opens later that is no longer wanted. What `load` has loaded before opens at
 * once.
 */
export function lateDialog<T extends Component>(
  load: () => Promise<{ default: T }>,
  isOpen: Ref<boolean>,
  { isInAddress = false } = {},
): T {
  const LateDialog = defineComponent(
    (_, { attrs, slots }) => {
      const panel = shallowRef<T>()
      const problem = ref<string>()
      async function loadPanel() {
        panel.value = loadedComponent(load)?.default
        if (panel.value) return
        const loaded = await loadComponent(load, () => {
          problem.value = navigator.onLine ? 'part-missing' : 'part-waits-for-connection'
        })
        panel.value = loaded.default
      }
      whenever(isOpen, loadPanel, { immediate: true, once: true })

      const close = () => {
        isOpen.value = false
      }
      return () => {
        if (panel.value) return h(panel.value, attrs, slots)
        return isOpen.value ? h(LoadingDialog, { problem: problem.value, isInAddress, onClose: close }) : null
      }
    },
    { inheritAttrs: false },
  )
  return LateDialog as unknown as T
}
