import { onScopeDispose, type Ref, watch } from 'vue'

let openDrawers = 0

/** Scales the page down behind an open drawer. */
export function useShrunkenPage(isOpen: Ref<boolean>, isWanted: () => boolean) {
  let counts = false

  function count(next: boolean) {
    if (next === counts) return
    counts = next
    openDrawers += next ? 1 : -1
    const page = document.querySelector<HTMLElement>('[data-drawer-background]')
    // Not for pages that scroll as a whole: a transform breaks their `position: fixed` elements.
    const fits = !!page && page.offsetHeight <= innerHeight
    page?.toggleAttribute('data-behind-drawer', openDrawers > 0 && fits)
  }

  watch(isOpen, (open) => count(open && isWanted()), { immediate: true })
  onScopeDispose(() => count(false))
}
