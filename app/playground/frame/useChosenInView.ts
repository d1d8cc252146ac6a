import { type Ref, watch } from 'vue'

/** Scrolls the pressed chip of a strip into view, at first and whenever the choice changes. */
export function useChosenInView(strip: Readonly<Ref<HTMLElement | null>>, choice: () => unknown) {
  watch(
    [strip, choice],
    () =>
      strip.value
        ?.querySelector('[aria-pressed="true"]')
        ?.scrollIntoView({ block: 'nearest', inline: 'nearest' }),
    { flush: 'post' },
  )
}
