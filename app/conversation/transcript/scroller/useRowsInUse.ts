import { useEventListener } from '@vueuse/core'
import { type Ref, ref } from 'vue'

/**
 * The keys of the row that was focused or clicked last, which may have an open dialog or menu, and of the rows
 * with the two ends of the text selection, which may also go beyond all rows.
 */
export function useRowsInUse(contentElement: Ref<HTMLElement | null>) {
  const focused = ref<string>()
  const selectedFrom = ref<string>()
  const selectedTo = ref<string>()
  const isAllSelected = ref(false)

  function keyAt(node: Node | null | undefined) {
    const element = node instanceof Element ? node : node?.parentElement
    const row = element?.closest<HTMLElement>('[data-row-key]')
    return row && contentElement.value?.contains(row) ? row.dataset.rowKey : undefined
  }
  // Safari doesn't focus a button that is clicked.
  useEventListener(contentElement, ['focusin', 'click'], ({ target }: Event) => {
    focused.value = keyAt(target as Element)
  })
  useEventListener(document, 'selectionchange', () => {
    const selection = document.getSelection()
    const count = selection?.rangeCount ?? 0
    // Firefox may make several ranges, in the order of the page.
    selectedFrom.value = keyAt(count ? selection!.getRangeAt(0).startContainer : null)
    selectedTo.value = keyAt(count ? selection!.getRangeAt(count - 1).endContainer : null)
    isAllSelected.value = !!contentElement.value && !!selection?.containsNode(contentElement.value)
  })

  return { focused, selectedFrom, selectedTo, isAllSelected }
}
