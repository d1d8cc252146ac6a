import type { VirtualItem } from '@tanstack/vue-virtual'
import { nextTick, type Ref, watch } from 'vue'

interface ScrolledRows {
  list: Readonly<Ref<HTMLElement | null>>
  rows: Readonly<Ref<unknown[]>>
  /** The rendered rows. */
  items: Readonly<Ref<VirtualItem[]>>
}

/** Keeps visible rows in place when another conversation moves to the top, and the focus in the one that moves. */
export function useRowAnchoring({ list, rows, items }: ScrolledRows) {
  let shown = items.value
  watch(
    items,
    (next) => {
      shown = next
    },
    { flush: 'post' },
  )

  watch(rows, async () => {
    const { scrollTop = 0, clientHeight = 0 } = list.value ?? {}
    const seen = shown.filter(({ start }) => start >= scrollTop && start < scrollTop + clientHeight)
    const focused = document.activeElement as HTMLElement | null

    await nextTick()
    // An element loses the focus when it is moved in the page. What is typed next would go to the composer.
    if (list.value?.contains(focused) && document.activeElement?.contains(focused))
      focused?.focus({ preventScroll: true })
    if (!scrollTop) return
    const places = new Map(items.value.map(({ key, start }) => [key, start]))
    const moves = seen.map(({ key, start }) => (places.get(key) ?? start) - start).sort((a, b) => a - b)
    // The median, since the moved conversation may be among them.
    const move = moves[moves.length >> 1]
    if (move && list.value) list.value.scrollTop += move
  })
}
