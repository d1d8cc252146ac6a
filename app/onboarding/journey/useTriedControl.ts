import { useMutationObserver, useTimeout } from '@vueuse/core'
import { computed, type Ref, ref, watch } from 'vue'

/** An open menu, or the composer's editor with its suggestions. */
const OPENED = ':is([aria-haspopup][aria-expanded="true"], [role="textbox"][aria-controls])'
/** A closing panel counts as a modal until it has faded. */
const FADE_MS = 350

/** True while the user tries the control that a mark points at, whose popup would overlap the mark. */
export function useTriedControl(anchor: Readonly<Ref<HTMLElement | null | undefined>>) {
  const isOpened = ref(false)
  const { ready: hasFaded, start: fade } = useTimeout(FADE_MS, { controls: true, immediate: false })
  const read = () => {
    const isOpen = !!anchor.value && (anchor.value.matches(OPENED) || !!anchor.value.querySelector(OPENED))
    if (isOpened.value && !isOpen) fade()
    isOpened.value = isOpen
  }
  watch(anchor, read)
  useMutationObserver(anchor, read, { attributeFilter: ['aria-expanded', 'aria-controls'], subtree: true })
  return computed(() => isOpened.value || !hasFaded.value)
}
