import type { VirtualItem } from '@tanstack/vue-virtual'
import { nextTick, type Ref, watch } from 'vue'

interface ScrolledRows {
  list: Readonly<Ref<HTMLElement | null>>
  rows: Readonly<Ref<unknown[]>>
  /** The rendered rows. */
  items: Readonly<Ref<VirtualItem[]>>
}

/** Keeps visible rows in place when another conversation moves to the top. */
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
    if (!scrollTop) return
    const seen = shown.filter(({ start }) => start >= scrollTop && start < scrollTop + clientHeight)

    await nextTick()
    const places = new Map(items.value.map(({ key, start }) => [key, start]))
    const moves = seen.map(({ key, start }) => (places.get(key) ?? start) - start).sort((a, b) => a - b)
    // The median, since the moved conversation may be among them.
    const move = moves[moves.length >> 1]
    if (move && list.value) list.value.scrollTop += move
  })
}
