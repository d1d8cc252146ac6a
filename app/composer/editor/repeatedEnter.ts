import { useEventListener } from '@vueuse/core'

/** An Enter pressed again so soon isn't for a text that has just appeared, as from the search. */
const REPEATED_ENTER_MS = 500

/** The last Enter, until something is written or pressed. It may be older than the composer that hears the next. */
let enteredAt = Number.NEGATIVE_INFINITY
let isRepeated = false

useEventListener(
  'keydown',
  ({ key, keyCode, repeat, timeStamp }) => {
    // An Enter with the code 229 ends a composition, and the next one sends.
    if (key !== 'Enter' || keyCode === 229) return
    isRepeated = repeat || timeStamp - enteredAt < REPEATED_ENTER_MS
    enteredAt = timeStamp
  },
  { capture: true },
)

export const isEnterRepeated = () => isRepeated

export function forgetLastEnter() {
  enteredAt = Number.NEGATIVE_INFINITY
}

useEventListener('pointerdown', forgetLastEnter, { capture: true })
