import { watchDebounced } from '@vueuse/core'
import { shallowRef, type WatchSource } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useNumberLocale } from '@/foundation/i18n/numberLocale'

/** Long enough for a screen reader to pick it up; later nobody should come across it while reading the page. */
const KEPT_MS = 5000
const QUIET_MS = 700

let lastId = 0
/** What `StatusRegion` holds. */
export const announcements = shallowRef<readonly { id: number; text: string }[]>([])

/** Lets screen readers say what has just happened on screen, without moving the focus. Toasts speak for themselves. */
export function announce(text: string) {
  const id = ++lastId
  announcements.value = [...announcements.value, { id, text }]
  setTimeout(() => {
    announcements.value = announcements.value.filter((announcement) => announcement.id !== id)
  }, KEPT_MS)
}

/** Announces a text that keeps changing, such as the number of results while somebody types, whenever it rests. */
export const useAnnouncedText = (text: WatchSource<string | null | undefined>) =>
  watchDebounced(text, (rested) => rested && announce(rested), { debounce: QUIET_MS, immediate: true })

/** Says how many results a search has. Undefined while there is none, or while it loads. */
export function useAnnouncedResults(count: () => number | undefined) {
  const { formatNumber } = useNumberLocale()
  useAnnouncedText(() => {
    const found = count()
    return found === undefined ? null : translate('results-count', { count: formatNumber(found) }, found)
  })
}
