import { computed } from 'vue'
import { isRouteChangePending } from '../navigation/pendingRouteChange'
import { useOverlayHash } from './overlayHash'

const LAB_EXHIBIT_IDS = ['council', 'research', 'canvas', 'parallel'] as const
const LABORATORY_HASH = '#laboratory'

export type LabExhibitId = (typeof LAB_EXHIBIT_IDS)[number]

const isLabExhibitId = (value: unknown): value is LabExhibitId =>
  LAB_EXHIBIT_IDS.includes(value as LabExhibitId)

const laboratoryHash = (exhibit: LabExhibitId | null) =>
  exhibit ? `${LABORATORY_HASH}/${exhibit}` : LABORATORY_HASH

export function parseLaboratoryHash(hash: string): { open: boolean; exhibit: LabExhibitId | null } {
  const open = hash === LABORATORY_HASH || hash.startsWith(`${LABORATORY_HASH}/`)
  const rest = hash.slice(LABORATORY_HASH.length + 1)
  return { open, exhibit: open && isLabExhibitId(rest) ? rest : null }
}

/** The showcase of experiments. Navigating inside it adds no history entries, so Back always closes it. */
export function useLaboratoryOverlay() {
  const { route, pushHash, replaceHash } = useOverlayHash()
  const shown = computed(() => parseLaboratoryHash(route.hash))
  const isOpen = computed(() => shown.value.open)

  async function replaceWhileOpen(hash: string) {
    if (isOpen.value && route.hash !== hash && !isRouteChangePending()) await replaceHash(hash)
  }
  const setExhibit = (exhibit: LabExhibitId | null) => replaceWhileOpen(laboratoryHash(exhibit))

  return {
    isOpen,
    activeExhibit: computed(() => shown.value.exhibit),
    setExhibit,
    async openLaboratory(exhibit: LabExhibitId | null = null) {
      if (isOpen.value) await setExhibit(exhibit)
      else if (!isRouteChangePending()) await pushHash(laboratoryHash(exhibit))
    },
    closeLaboratory: () => replaceWhileOpen(''),
  }
}
