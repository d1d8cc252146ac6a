import { useEventListener } from '@vueuse/core'
import { shallowRef } from 'vue'

const MINUTE_MS = 60_000
const DAY_MS = 86_400_000

const midnight = (time: string | number | Date = Date.now()) => new Date(new Date(time).setHours(0, 0, 0, 0))
const zone = () => Intl.DateTimeFormat().resolvedOptions().timeZone

/** The local midnight that began the current day. Changes while the app is open. */
export const today = shallowRef(midnight())
const timeZone = shallowRef(zone())

/** Calendar days: "yesterday" means the date, not the last 24 hours. */
export const daysBetween = (earlier: string | number | Date, later: string | number | Date) =>
  // Rounded, because a day is 23 or 25 hours long when the clocks change.
  Math.round((midnight(later).getTime() - midnight(earlier).getTime()) / DAY_MS)

function renew() {
  timeZone.value = zone()
  if (midnight().getTime() !== today.value.getTime()) today.value = midnight()
}

export function startCalendar() {
  renewEachMinute()
  useEventListener(document, 'visibilitychange', renew)
}

/** On the minute, so that the day changes at midnight. A timer until then would stand still while the device sleeps. */
function renewEachMinute() {
  renew()
  setTimeout(renewEachMinute, MINUTE_MS - (Date.now() % MINUTE_MS))
}

/** A cache of local dates or times, which starts anew when the device has changed its time zone. */
export function perTimeZone<Cache>(create: () => Cache): () => Cache {
  let known: { zone: string; cache: Cache } | undefined
  return () => {
    if (known?.zone !== timeZone.value) known = { zone: timeZone.value, cache: create() }
    return known.cache
  }
}
