import type { Router } from 'vue-router'
import { useSidebar } from '@/foundation/preferences/useSidebar'

/** Not a coach mark: closing one acknowledges its lesson for good. */
const OVERLAYS =
  ':is([role="dialog"], [role="alertdialog"], [role="menu"])[data-state="open"]:not([data-coach-popover])'

/** Back closes what lies over the page before it leaves the page. */
export function closeByBack(router: Router) {
  let isBack = false
  router.options.history.listen((_to, _from, { direction }) => {
    isBack = direction === 'back'
  })
  router.beforeEach((to, from) => {
    const wasBack = isBack
    isBack = false
    // Overlays that live in the address have entries of their own.
    const changesOverlay = to.path === from.path && to.fullPath !== from.fullPath
    if (!wasBack || changesOverlay || from.meta.overlayInPath) return
    const overlay = [...document.querySelectorAll(OVERLAYS)].at(-1)
    if (overlay) overlay.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
    else if (document.querySelector('.is-drawer-open')) useSidebar().closeSidebar()
    else return
    return false
  })
}
