import { computed } from 'vue'
import { isRouteChangePending } from '../navigation/pendingRouteChange'
import { decodeSegment, useOverlayHash } from './overlayHash'

const SUPPORT_HASH = '#support'

export const supportHash = (ticketId?: string | null) =>
  ticketId ? `${SUPPORT_HASH}/${encodeURIComponent(ticketId)}` : SUPPORT_HASH

export function parseSupportHash(hash: string): { isOpen: boolean; ticketId: string | null } {
  if (hash === SUPPORT_HASH) return { isOpen: true, ticketId: null }
  if (!hash.startsWith(`${SUPPORT_HASH}/`)) return { isOpen: false, ticketId: null }
  return { isOpen: true, ticketId: decodeSegment(hash.slice(SUPPORT_HASH.length + 1)) }
}

export function useSupportOverlay() {
  const { route, pushHash, replaceHash } = useOverlayHash()
  const shown = computed(() => parseSupportHash(route.hash))
  const isOpen = computed(() => shown.value.isOpen)
  const activeTicketId = computed(() => shown.value.ticketId)
  const isAt = (hash: string) => route.hash === hash

  return {
    isOpen,
    activeTicketId,
    async openSupport(ticketId?: string) {
      const hash = supportHash(ticketId)
      if (isRouteChangePending() || isAt(hash)) return
      await (isOpen.value ? replaceHash(hash) : pushHash(hash))
    },
    async openSupportTicket(ticketId: string) {
      const hash = supportHash(ticketId)
      if (!isRouteChangePending() && !isAt(hash)) await pushHash(hash)
    },
    async closeSupportTicket() {
      if (!isRouteChangePending() && activeTicketId.value) await replaceHash(SUPPORT_HASH)
    },
    async closeSupport() {
      if (!isRouteChangePending() && isOpen.value) await replaceHash('')
    },
  }
}
