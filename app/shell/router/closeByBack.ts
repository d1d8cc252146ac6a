import { watch } from 'vue'
import type { Router } from 'vue-router'
import { namesOverlay } from '@/foundation/overlays/overlayHash'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { useService } from '@/foundation/runtime/services'
import { deletedRecordsOf } from '@/server-state/removal/deletedRecords'

/** Without coach marks, since closing one marks its lesson as done. */
const OVERLAYS =
  ':is([role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"])[data-state="open"]:not([data-coach-popover])'

const topOverlay = () => [...document.querySelectorAll(OVERLAYS)].at(-1)
/** Overlays in the URL are closed by their own history entries. */
const isInAddress = (overlay?: Element) => overlay?.hasAttribute('data-in-address') === true

const isDeleted = (conversationId: unknown) =>
  deletedRecordsOf(useService('$queryClient')).conversations.has(conversationId as string)

/** Lets Back close open overlays before leaving the page. */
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
    if (!wasBack || (from.meta.overlayInPath && to.path !== from.path)) return
    const overlay = topOverlay()
    const isCovered = overlay ? !isInAddress(overlay) : isDrawerOpen.value && !namesOverlay(from.hash)
    const isSameAddress = to.fullPath === from.fullPath
    // The first page of a visit stays, since Back would leave the site.
    const isGone = !from.hash && history.state.back !== null && isDeleted(to.params.id)
    if ((to.path === from.path || isGone) && !isCovered) {
      // Closing an overlay only replaces its last history entry. Back skips the others.
      const isLeftover = isGone || (!from.hash && namesOverlay(to.hash))
      if (isSameAddress || isLeftover) onArrival = router.back
      return isLeftover ? { path: from.path, query: from.query, replace: true } : undefined
    }
    if (!overlay && !isCovered) return
    if (isSameAddress) {
      onArrival = () => closeTop(overlay)
      return
    }
    // Waits until the router has restored the entry, since closing may change the URL.
    window.addEventListener('popstate', () => closeTop(overlay), { once: true })
    return false
  })
  router.afterEach((_to, _from, failure) => {
    const act = onArrival
    onArrival = undefined
    if (!failure) act?.()
  })

  /**
   * Adds a history entry on the first page, where Back would leave the site. Browsers skip the entry as long as nobody
   * has touched the page.
   */
  function addEntryBeneath() {
    const { name, query, fullPath, hash, meta } = router.currentRoute.value
    const isLeaving = history.location !== fullPath
    if (isLeaving || history.state.back !== null || !(topOverlay() || isDrawerOpen.value)) return
    if (meta.overlayInPath) history.replace(router.resolve({ name: name!, query }).fullPath)
    else if (namesOverlay(hash)) history.replace(fullPath.split('#')[0]!)
    history.push(fullPath)
  }
  const openings = new MutationObserver(addEntryBeneath)
  openings.observe(document.body, { childList: true })
  // Some overlays stay mounted while closed.
  openings.observe(document.documentElement, { subtree: true, attributeFilter: ['data-state'] })
  watch(isDrawerOpen, addEntryBeneath)
}

function closeTop(overlay?: Element) {
  // In the drawer, a folder's list lies over the list of all conversations.
  const top = overlay ?? document.querySelector('.is-drawer-open [data-closes-by-back]')
  if (top) top.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
  else useSidebar().closeSidebar()
}
