import type { VirtualItem } from '@tanstack/vue-virtual'
import { useEventListener } from '@vueuse/core'
import { nextTick, type Ref, watch } from 'vue'

interface ScrolledRows {
  list: Readonly<Ref<HTMLElement | null>>
  rows: Readonly<Ref<unknown[]>>
  /** The rendered rows. */
  items: Readonly<Ref<VirtualItem[]>>
}

/**
 * Keeps visible rows in place when another conversation moves to the top, and the focus in the one that moves. A
 * list at its top shows what is new there, except while a mouse is at it, which may be about to press a row.
 */
export function useRowAnchoring({ list, rows, items }: ScrolledRows) {
  let isMouseInUse = false
  useEventListener(list, 'pointermove', ({ pointerType }) => {
    isMouseInUse ||= pointerType === 'mouse'
  })
  /** Where a list at its top has been scrolled to, to keep its rows under the mouse. */
  let heldAt = 0
  function letGo() {
    // A row stays beside its open menu, and while its name is being typed.
    if (!isMouseInUse || list.value?.querySelector('[aria-haspopup][aria-expanded=true], input:focus')) return
    isMouseInUse = false
    if (list.value && list.value.scrollTop <= heldAt) list.value.scrollTop = 0
    heldAt = 0
  }
  useEventListener(list, 'mouseleave', letGo)
  // Whoever writes or sends has left the mouse where it was. With Ctrl, a click may follow.
  useEventListener('keydown', ({ ctrlKey, metaKey }) => ctrlKey || metaKey || letGo(), { capture: true })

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
    const isHovered = ({ index }: VirtualItem) => list.value?.querySelector(`[data-index="${index}"]:hover`)
    const hovered = isMouseInUse && seen.find(isHovered)

    await nextTick()
    // An element loses the focus when it is moved in the page. What is typed next would go to the composer.
    if (list.value?.contains(focused) && document.activeElement?.contains(focused))
      focused?.focus({ preventScroll: true })
    if (!scrollTop && !hovered) return
    const places = new Map(items.value.map(({ key, start }) => [key, start]))
    const moveOf = ({ key, start }: VirtualItem) => (places.get(key) ?? start) - start
    const moves = seen.map(moveOf).sort((a, b) => a - b)
    // The median, since the moved conversation may be among them.
    const move = hovered && moveOf(hovered) >= 0 ? moveOf(hovered) : moves[moves.length >> 1]
    if (!move || !list.value) return
    list.value.scrollTop = scrollTop + move
    if (scrollTop <= heldAt) heldAt = list.value.scrollTop
  })
}
