import type { VirtualItem } from '@tanstack/vue-virtual'
import { useEventListener } from '@vueuse/core'
import { nextTick, type Ref, ref, watch } from 'vue'
import { useSidebar } from '@/foundation/preferences/useSidebar'

interface ScrolledRows {
  list: Readonly<Ref<HTMLElement | null>>
  rows: Readonly<Ref<unknown[]>>
  /** The rendered rows. */
  items: Readonly<Ref<VirtualItem[]>>
}

/**
 * Keeps visible rows in place when another conversation moves to the top, and the focus in the one that moves. A
 * list at its top shows what is new there, unless somebody may be about to press a row.
 */
export function useRowAnchoring({ list, rows, items }: ScrolledRows) {
  const { isDrawerOpen } = useSidebar()
  /** How far a list at its top is scrolled to keep its rows in place. */
  const heldBy = ref(0)
  const isAtTop = () => Math.abs((list.value?.scrollTop ?? 0) - heldBy.value) < 1
  function release() {
    if (heldBy.value && isAtTop()) list.value!.scrollTop = 0
    heldBy.value = 0
  }
  useEventListener(list, 'mouseleave', release)
  watch(isDrawerOpen, release)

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
    const hoveredIndex = list.value?.querySelector<HTMLElement>('[data-index]:hover')?.dataset.index
    const hovered = seen.find(({ index }) => String(index) === hoveredIndex)

    await nextTick()
    // An element loses the focus when it is moved in the page. What is typed next would go to the composer.
    if (list.value?.contains(focused) && document.activeElement?.contains(focused))
      focused?.focus({ preventScroll: true })
    if (!scrollTop && !hovered && !isDrawerOpen.value) return
    const places = new Map(items.value.map(({ key, start }) => [key, start]))
    const moveOf = ({ key, start }: VirtualItem) => (places.get(key) ?? start) - start
    const moves = seen.map(moveOf).sort((a, b) => a - b)
    // The median, since the moved conversation may be among them.
    const move = hovered && moveOf(hovered) >= 0 ? moveOf(hovered) : moves[moves.length >> 1]
    if (!move) return
    if (isAtTop()) {
      heldBy.value = Math.max(0, heldBy.value + move)
      await nextTick()
    }
    if (list.value) list.value.scrollTop = scrollTop + move
  })

  return { heldBy }
}
