import { type AsyncComponentLoader, type Component, defineAsyncComponent, h, type Ref, ref } from 'vue'
import { loadComponent } from '@/foundation/loading/lateComponent'
import LoadingDialog from './LoadingDialog.vue'

export type LoadingProblem = 'part-missing' | 'part-waits-for-connection'

/**
 * A dialog, menu, picker or form that loads when it first opens. Meanwhile another dialog takes what is typed, and can be
 * closed, so that nothing opens later that is no longer wanted.
 */
export function lateDialog<T extends Component>(load: AsyncComponentLoader<T>, isOpen: Ref<boolean>): T {
  const problem = ref<LoadingProblem>()
  return defineAsyncComponent<T>({
    loader: () =>
      loadComponent(
        // The panel of popovers would otherwise load after them, and open late after all.
        async () => (await Promise.all([load(), import('virtual:popover-panel')]))[0],
        () => {
          problem.value = navigator.onLine ? 'part-missing' : 'part-waits-for-connection'
        },
      ),
    delay: 0,
    loadingComponent: {
      inheritAttrs: false,
      render: () =>
        h(LoadingDialog, {
          problem: problem.value,
          open: isOpen.value,
          'onUpdate:open': (open: boolean) => {
            isOpen.value = open
          },
        }),
    },
  })
}
