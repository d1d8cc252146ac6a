import { computed, readonly, ref, shallowReactive } from 'vue'
import { singleton } from '../runtime/singleton'

export type AnnouncementKey = 'app-update' | 'whats-new' | 'pwa-update'

const ANNOUNCEMENT_MIN_HOLD_MS = 2000

/** Shows one banner at a time, and none while a coach mark is open. */
export const useAnnouncements = () => singleton('announcements', createAnnouncements)

export function createAnnouncements() {
  const pending = shallowReactive(new Set<AnnouncementKey>())
  const held = ref(false)
  let release: ReturnType<typeof setTimeout> | undefined

  function endHold() {
    clearTimeout(release)
    release = undefined
    held.value = false
  }

  return {
    held: readonly(held),
    isPending: (key: AnnouncementKey) => pending.has(key),
    isShowing: (key: AnnouncementKey) => pending.has(key) && !held.value,
    request: (key: AnnouncementKey) => void pending.add(key),
    withdraw: (key: AnnouncementKey) => void pending.delete(key),
    hold() {
      endHold()
      held.value = true
    },
    release(delay = 0) {
      if (held.value && !release) release = setTimeout(endHold, Math.max(ANNOUNCEMENT_MIN_HOLD_MS, delay))
    },
    reset() {
      endHold()
      pending.clear()
    },
  }
}

export function useAnnouncement(key: AnnouncementKey) {
  const { held, isPending, isShowing, request, withdraw } = useAnnouncements()
  return {
    held,
    isPending: computed(() => isPending(key)),
    isShowing: computed(() => isShowing(key)),
    request: () => request(key),
    withdraw: () => withdraw(key),
  }
}
