import { watch } from 'vue'
import type { Router } from 'vue-router'
import { namesOverlay } from '@/foundation/overlays/overlayHash'
import { useSidebar } from '@/foundation/preferences/useSidebar'

/** Not a coach mark: closing one acknowledges its lesson for good. */
const OVERLAYS =
  ':is([role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"])[data-state="open"]:not([data-coach-popover])'

const topOverlay = () => [...document.querySelectorAll(OVERLAYS)].at(-1)
/** Such an overlay has history entries of its own, and closes with them. */
const isInAddress = (overlay?: Element) => overlay?.hasAttribute('data-in-address') === true

/** Back closes what lies over the page before it leaves the page. */
export function closeByBack(router: Router) {
  const { history } = router.options
  const { isDrawerOpen } = useSidebar()
  let isBack = false
  let onArrival: (() => void) | undefined

  history.listen((_to, _from, { direction }) => {
    isBack = direction === 'back'
  })
  router.beforeEach((to, from) => {
    const wasBack = isBack
    isBack = false
    if (!wasBack || from.meta.overlayInPath) return
    const overlay = topOverlay()
    const isCovered = overlay ? !isInAddress(overlay) : isDrawerOpen.value && !namesOverlay(from.hash)
    const isSameAddress = to.fullPath === from.fullPath
    if (to.path === from.path && !isCovered) {
      // Closing an overlay rewrites its last entry only. Back passes over the others.
      const isLeftover = !from.hash && namesOverlay(to.hash)
      if (isSameAddress || isLeftover) onArrival = router.back
      return isLeftover ? { path: from.path, query: from.query, replace: true } : undefined
    }
    if (!overlay && !isCovered) return
    if (isSameAddress) {
      onArrival = () => closeTop(overlay)
      return
    }
    // The router first returns to the entry that it was on: what closes may write its address.
    window.addEventListener('popstate', () => closeTop(overlay), { once: true })
    return false
  })
  router.afterEach((_to, _from, failure) => {
    const act = onArrival
    onArrival = undefined
    if (!failure) act?.()
  })

  /** From the first page of a visit, Back leaves the site: what opens there gets an entry before it. */
  function addEntryBeneath() {
    if (history.state.back !== null || !(topOverlay() || isDrawerOpen.value)) return
    const { fullPath, hash } = router.currentRoute.value
    if (namesOverlay(hash)) history.replace(fullPath.split('#')[0]!)
    history.push(fullPath)
  }
  new MutationObserver(addEntryBeneath).observe(document.body, { childList: true })
  watch(isDrawerOpen, addEntryBeneath)
}

function closeTop(overlay?: Element) {
  // In the drawer, a folder's list lies over the list of all conversations.
  const top = overlay ?? document.querySelector('.is-drawer-open [data-closes-by-back]')
  if (top) top.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
  else useSidebar().closeSidebar()
}
