import { promiseTimeout, useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'
import { useLaboratoryOverlay } from '@/foundation/overlays/useLaboratoryOverlay'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { type JourneyStep, liesInSidebar } from './journeys'
import { useOpenDrawers } from './useOpenDrawers'

/** A little longer than the sidebar and dialogs take to move. */
const JOURNEY_SETTLE_MS = 350

/** Opens and closes the surfaces that a step needs, without changing the stored sidebar state. */
export function useJourneySurfaces(overlayDriven: Ref<boolean>) {
  const { sidebarStatus, setSidebarEphemeral, reconcileFromPreference } = useSidebar()
  const { openLaboratory, closeLaboratory } = useLaboratoryOverlay()
  const { isSidebarDrawerOpen } = useOpenDrawers()
  const opened = { sidebar: false, laboratory: false }
  // What is pressed beside the mark is in use, and stays open when that press ends the tour.
  const onUse = ({ target }: Event) => {
    if (!(target as Element).closest('[data-coach-popover], .cm-spotlight'))
      opened.sidebar = opened.laboratory = false
  }
  // A click without a press comes from a key.
  useEventListener(document, ['pointerdown', 'click'], onUse, { capture: true })
  /** The laboratory is opened by a navigation, which must finish before closing it. */
  let navigation: Promise<unknown> = Promise.resolve()

  /** Both return whether a transition has started. */
  function holdLaboratory(isWanted: boolean): boolean {
    if (opened.laboratory === isWanted) return false
    opened.laboratory = isWanted
    if (isWanted) overlayDriven.value = true
    const navigate = () => (isWanted ? openLaboratory() : closeLaboratory())
    navigation = navigation.then(navigate, navigate)
    return true
  }

  function holdSidebar(isWanted: boolean): boolean {
    if (isWanted ? sidebarStatus.value === 'OPEN' : !opened.sidebar) return false
    opened.sidebar = isWanted
    // Not simply closed: the window may have been resized since.
    if (isWanted) setSidebarEphemeral('OPEN')
    else reconcileFromPreference()
    return true
  }

  function uncover(step: JourneyStep): boolean {
    if (!isSidebarDrawerOpen.value || liesInSidebar(step)) return false
    setSidebarEphemeral('CLOSE')
    return true
  }

  return {
    /** Resolves when the step's anchor is visible and at rest. */
    async prepareFor(step: JourneyStep) {
      const moves = [
        holdLaboratory(step.opens === 'laboratory'),
        holdSidebar(step.opens === 'sidebar') && step.opens === 'sidebar',
        uncover(step),
      ]
      await navigation
      if (moves.includes(true)) await promiseTimeout(JOURNEY_SETTLE_MS)
      // A closing dialog still counts as a modal until it has faded.
      if (!opened.laboratory) overlayDriven.value = false
    },
    release() {
      holdLaboratory(false)
      holdSidebar(false)
    },
  }
}
