import { useEventListener } from '@vueuse/core'
import { usesMouse } from '@/ui/layout/usesMouse'

/** What is pressed again so soon isn't for a text that has just appeared, as from the search or after a correction. */
const REPEATED_MS = 700

/** The last Enter, until something is written or pressed. It may be older than the composer that hears the next. */
let enteredAt = Number.NEGATIVE_INFINITY
let isRepeated = false
/** The last press of "Send", until something is written. */
let pressedAt = Number.NEGATIVE_INFINITY

useEventListener(
  'keydown',
  ({ key, keyCode, repeat, timeStamp }) => {
    // An Enter with the code 229 ends a composition, and the next one sends.
    if (key !== 'Enter' || keyCode === 229) return
    isRepeated = repeat || timeStamp - enteredAt < REPEATED_MS
    enteredAt = timeStamp
  },
  { capture: true },
)

export const isEnterRepeated = () => isRepeated

export function isPressRepeated({ timeStamp }: Event) {
  const isSoon = timeStamp - pressedAt < REPEATED_MS
  if (!isSoon) pressedAt = timeStamp
  return isSoon
}

export function forgetLastSend() {
  enteredAt = Number.NEGATIVE_INFINITY
  pressedAt = Number.NEGATIVE_INFINITY
}

/**
 * Screen readers turn Enter on a button into a press, and the next Enter may be a key in the text. In a list that
 * keeps the focus, an option gets only the click.
 */
const onPress = ({ timeStamp }: Event) => {
  enteredAt = usesMouse() ? Number.NEGATIVE_INFINITY : timeStamp
}
useEventListener(['mousedown', 'click'], onPress, { capture: true })
