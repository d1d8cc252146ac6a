/*
 * Works out whether something else on screen must keep marks closed. `useOpenSurfaces` combines
 * the overlays' own state with a check of the `body` style, and `isCoachMarkSuppressed` turns the
 * result into one answer, exempting overlays that a tour opened but not settings.
 */
import { useMutationObserver } from '@vueuse/core'
import { computed, type Ref, ref } from 'vue'
import { useBrainOverlay } from '@/foundation/overlays/useBrainOverlay'
import { useLaboratoryOverlay } from '@/foundation/overlays/useLaboratoryOverlay'
import { useSearchOverlay } from '@/foundation/overlays/useSearchOverlay'
import { useSettingsOverlay } from '@/foundation/overlays/useSettingsOverlay'

export interface OpenSurfaces {
  settingsOpen: boolean
  modalElsewhere: boolean
  hashOverlayOpen: boolean
}

/** `overlayDriven`: the overlay was opened by a tour. */
export const isCoachMarkSuppressed = (surfaces: OpenSurfaces & { overlayDriven: boolean }) =>
  surfaces.settingsOpen || (!surfaces.overlayDriven && (surfaces.modalElsewhere || surfaces.hashOverlayOpen))

export function useOpenSurfaces(): Readonly<Ref<OpenSurfaces>> {
  const settings = useSettingsOverlay()
  const hashOverlays = [useLaboratoryOverlay(), useSearchOverlay(), useBrainOverlay()]
  // Read once here, because the observer reports only later changes.
  const modalElsewhere = ref(isForeignModalOpen())
  useMutationObserver(
    document.body,
    () => {
      modalElsewhere.value = isForeignModalOpen()
    },
    { attributeFilter: ['style'] },
  )

  return computed(() => ({
    settingsOpen: settings.isOpen.value,
    modalElsewhere: modalElsewhere.value,
    hashOverlayOpen: hashOverlays.some(({ isOpen }) => isOpen.value),
  }))
}

/** Set on `body` by all modal dialogs, sheets and menus. */
function isForeignModalOpen() {
  // Blocked pointer events do not count as foreign while a mark is in the document, or an open
  // mark could suppress itself.
  return document.body.style.pointerEvents === 'none' && !document.querySelector('[data-coach-mark]')
}
