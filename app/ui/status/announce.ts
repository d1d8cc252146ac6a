import { watchDebounced } from '@vueuse/core'
import { shallowRef, type WatchSource } from 'vue'
import { translate } from '@/foundation/i18n/i18n'

/** Long enough to be read out, then removed so that it isn't found while browsing the page. */
const KEPT_MS = 5000
const QUIET_MS = 700

let lastId = 0
/** The texts in `StatusRegion`. */
export const announcements = shallowRef<readonly { id: number; text: string }[]>([])

/** Announces a change to screen readers without moving the focus. Toasts are announced by themselves. */
export function announce(text: string) {
  const id = ++lastId
  announcements.value = [...announcements.value, { id, text }]
  setTimeout(() => {
    announcements.value = announcements.value.filter((announcement) => announcement.id !== id)
  }, KEPT_MS)
}

/** Announces a changing text, debounced. */
export const useAnnouncedText = (text: WatchSource<string | null | undefined>) =>
  watchDebounced(text, (rested) => rested && announce(rested), { debounce: QUIET_MS, immediate: true })

/** Announces the number of search results. Return undefined while there is no search or it is loading. */
export function useAnnouncedResults(count: () => number | undefined) {
  useAnnouncedText(() => {
    const found = count()
    return found === undefined ? null : translate('results-count', found)
  })
}
