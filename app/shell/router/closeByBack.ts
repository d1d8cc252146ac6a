import type { Router } from 'vue-router'
import { useSidebar } from '@/foundation/preferences/useSidebar'

/** Not a coach mark: closing one acknowledges its lesson for good. */
const OVERLAYS =
  ':is([role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"])[data-state="open"]:not([data-coach-popover])'

/** Back closes what lies over the page before it leaves the page. */
export function closeByBack(router: Router) {
  let isBack = false
  router.options.history.listen((_to, _from, { direction }) => {
    isBack = direction === 'back'
  })
  router.beforeEach((to, from) => {
    const wasBack = isBack
    isBack = false
    if (!wasBack || from.meta.overlayInPath) return
    const overlay = [...document.querySelectorAll(OVERLAYS)].at(-1)
    // Overlays that `data-in-address` marks have history entries of their own, and close with them.
    const changesOverlay = to.path === from.path && to.fullPath !== from.fullPath
    if (changesOverlay && (!overlay || overlay.hasAttribute('data-in-address'))) return
    if (!overlay && !document.querySelector('.is-drawer-open')) return
    // The router first returns to the entry that it was on: what closes may write its address.
    window.addEventListener('popstate', () => closeTop(overlay), { once: true })
    return false
  })
}

function closeTop(overlay?: Element) {
  // In the drawer, a folder's list lies over the list of all conversations.
  const top = overlay ?? document.querySelector('.is-drawer-open [data-closes-by-back]')
  if (top) top.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
  else useSidebar().closeSidebar()
}
