import { type InjectionKey, inject, type Ref } from 'vue'
import type { DrawerDirection } from './classifyDrawerGesture'

export interface DrawerContext {
  direction: Readonly<Ref<DrawerDirection>>
  isDismissible: Readonly<Ref<boolean>>
  closeThreshold: Readonly<Ref<number>>
  /** Visible size at each snap point, as a fraction of the window or pixels. */
  snapPoints: Readonly<Ref<(number | string)[]>>
  activeSnapPoint: Ref<number | string | null>
  /** The number of drawers open on top. */
  nestedCount: Ref<number>
  onDrag: (share: number) => void
  onRelease: (staysOpen: boolean) => void
  onAnimationEnd: () => void
}

export const drawerKey: InjectionKey<DrawerContext> = Symbol('drawer')

export function useDrawer(): DrawerContext {
  const drawer = inject(drawerKey)
  if (!drawer) throw new Error('Drawer parts should be used within <Drawer>')
  return drawer
}
