import { useEventListener, whenever } from '@vueuse/core'
import { computed, nextTick, type Ref, watch } from 'vue'
import { canAutofocusComposer } from '@/composer/editor/canAutofocusComposer'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { isEditableTarget } from '@/foundation/shortcuts/shortcutChord'
import { isSameConversation } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'

/** Fields, and a folder's button that was used by key. */
const keepsFocus = (element: Element | null) =>
  isEditableTarget(element) || element?.matches('[data-folder-button]:focus-visible')

/** Focuses the composer when a conversation opens, unless another field has the focus. */
export function useComposerAutofocus(
  composer: Readonly<Ref<{ focus: (position: 'end' | null) => void } | null>>,
) {
  const { selectedConversationId } = useSelectedConversation()

  /** Undefined while the placeholder is shown. */
  const editor = computed(() => (composer.value && 'focus' in composer.value ? composer.value : null))

  function focus(position: 'end' | null = 'end') {
    if (canAutofocusComposer() && !keepsFocus(document.activeElement)) editor.value?.focus(position)
  }

  /** A tap before the editor has loaded is meant for it. */
  let isTapped = false
  useEventListener(document, 'pointerdown', ({ target }) => {
    isTapped = !editor.value && !!(target as Element).closest('[data-composer-placeholder]')
  })
  const opener = document.activeElement
  async function focusFirst() {
    // Once the editor is in the page.
    await nextTick()
    if (isTapped) return editor.value?.focus('end')
    // Skipped if the focus has moved since.
    if ([opener, document.body].includes(document.activeElement)) focus()
  }
  whenever(editor, focusFirst, { once: true, flush: 'post' })
  watch(selectedConversationId, async (next, previous) => {
    if (isSameConversation(previous, next)) return
    await nextTick()
    focus()
  })
  // "New chat" inside a new chat, or a workspace switch there.
  onRepeatedNavigation(() => focus())
  // What is typed after a click on a button is meant for the text, and goes where the caret was.
  useEventListener(document, 'keydown', ({ key, ctrlKey, altKey, metaKey }) => {
    const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !altKey && !metaKey
    if (isLetter && document.activeElement?.matches('body, button:not(form *)')) focus(null)
  })
  return focus
}
