import { useEventListener } from '@vueuse/core'
import { type Ref, ref } from 'vue'

/**
 * The keys of the row that was focused or clicked last, which may have an open dialog or menu, and of the rows
 * with the two ends of the text selection.
 */
export function useRowsInUse(contentElement: Ref<HTMLElement | null>) {
  const focused = ref<string>()
  const selectedFrom = ref<string>()
  const selectedTo = ref<string>()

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
    const from = keyAt(selection?.anchorNode)
    const to = keyAt(selection?.focusNode)
    // One end may lie outside, after the mouse has left the transcript.
    selectedFrom.value = from ?? to
    selectedTo.value = to ?? from
  })

  return { focused, selectedFrom, selectedTo }
}
