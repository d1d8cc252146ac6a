import { useEventListener, whenever } from '@vueuse/core'
import { computed, nextTick, type Ref, watch } from 'vue'
import { canAutofocusComposer } from '@/composer/editor/canAutofocusComposer'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { writesText } from '@/foundation/navigation/writesText'
import { isEditableTarget } from '@/foundation/shortcuts/shortcutChord'
import { isSameConversation } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { usesMouse } from '@/ui/layout/usesMouse'

/** What a press focuses, without a use for what is typed next. The row is the one after a removed row. */
const PRESSED = 'body, a, button, li, [data-virtual-scroll-root]'

/** Fields, and a folder's button that wasn't pressed by mouse. */
const keepsFocus = (element: Element | null) =>
  isEditableTarget(element) || (!usesMouse() && element?.matches('[data-folder-button]'))

/** Focuses the composer when a conversation opens, unless another field has the focus. */
export function useComposerAutofocus(
  composer: Readonly<Ref<{ focus: (position: 'end' | null) => void } | null>>,
) {
  const { selectedConversationId } = useSelectedConversation()

  /** Undefined while the placeholder is shown. */
  const editor = computed(() => (composer.value && 'focus' in composer.value ? composer.value : null))

  /** The field that is being typed into. If a colleague's change removes it, the rest of its text isn't a question. */
  let field: Element | null = null
  const onKey = ({ key, ctrlKey, altKey, metaKey, target }: KeyboardEvent) => {
    // A shortcut may close the field.
    if (ctrlKey || altKey || metaKey || /^(Enter|Escape|Tab)$/.test(key)) field = null
    else if ((target as Element).matches('input, textarea')) field = target as Element
  }
  useEventListener(document, 'keydown', onKey, { capture: true })
  const hasLostField = () => document.activeElement === document.body && field?.isConnected === false

  function focus(position: 'end' | null = 'end') {
    if (canAutofocusComposer() && !hasLostField() && !keepsFocus(document.activeElement))
      editor.value?.focus(position)
  }

  /** What the mouse has pressed, until a key moves the focus. */
  let pressed: Element | null = null
  const onPress = ({ target }: Event) => {
    pressed = usesMouse() ? (target as Element) : null
    field = null
  }
  useEventListener(document, 'mousedown', onPress, { capture: true })

  let opener = document.activeElement
  async function focusFirst() {
    // Once the editor is in the page.
    await nextTick()
    // A tap before the editor has loaded is meant for it.
    if (pressed?.closest('[data-composer-placeholder]') && !keepsFocus(document.activeElement))
      return editor.value?.focus('end')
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
  // What is typed after a press is meant for the text, and goes where the caret was.
  useEventListener(document, 'keydown', (event) => {
    const { key, code, altKey, ctrlKey, metaKey } = event
    // Alt+T goes to the newest notice.
    if (key === 'Tab' || (altKey && code === 'KeyT')) {
      pressed = opener = null
      return
    }
    const focused = document.activeElement
    // A dialog or sidebar closed by mouse hands the focus on. Screen readers move it too, without a key.
    const isPressed =
      pressed &&
      (focused?.contains(pressed) ||
        !pressed.checkVisibility({ visibilityProperty: true }) ||
        pressed.closest('[inert]'))
    // A space scrolls the transcript, and presses a button that the mouse hasn't just pressed.
    const isOwnSpace = key === ' ' && !(isPressed && focused?.matches('body, a, button'))
    // A form beside the chat keeps the keys. In Safari, its pressed button doesn't have the focus.
    const isInForm = [focused, pressed].some((element) => element?.isConnected && element.matches('form *'))
    const isPaste = code === 'KeyV' && (ctrlKey || metaKey)
    if ((isPaste || writesText(event)) && !isOwnSpace && !isInForm && focused?.matches(PRESSED)) focus(null)
  })
  let wasInPanel = false
  // A closed picker or menu returns the focus to its button. A submenu opens from a menu item.
  useEventListener(document, 'focusin', ({ target }) => {
    const isReturned = wasInPanel && (target as Element).matches('button[aria-haspopup]:not(form *)')
    wasInPanel = (target as Element).closest('[data-dismissable-layer]') !== null
    if (pressed && isReturned) focus(null)
  })
  return focus
}
