import { whenever } from '@vueuse/core'
import { computed, nextTick, onScopeDispose, type Ref, watch } from 'vue'
import { isNavigationFailure, NavigationFailureType, useRouter } from 'vue-router'
import { canAutofocusComposer } from '@/composer/editor/canAutofocusComposer'
import { isEditableTarget } from '@/foundation/shortcuts/shortcutChord'
import { isSameConversation } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'

/** Whoever opens a conversation can write at once, unless they are writing elsewhere. */
export function useComposerAutofocus(composer: Readonly<Ref<{ focus: (position?: 'end') => void } | null>>) {
  const { selectedConversationId } = useSelectedConversation()

  /** The editor may come after the page; until then a placeholder stands there. */
  const editor = computed(() => (composer.value && 'focus' in composer.value ? composer.value : null))

  function focus() {
    if (canAutofocusComposer() && !isEditableTarget(document.activeElement)) editor.value?.focus('end')
  }

  // Who has moved on before the editor is there, by Tab or into a panel, stays where they are.
  const opener = document.activeElement
  whenever(editor, () => [opener, document.body].includes(document.activeElement) && focus(), { once: true })
  watch(selectedConversationId, async (next, previous) => {
    if (isSameConversation(previous, next)) return
    await nextTick()
    focus()
  })
  // A new chat is asked for in a new chat, or another workspace is chosen there.
  const stop = useRouter().afterEach((_to, _from, failure) => {
    if (isNavigationFailure(failure, NavigationFailureType.duplicated)) focus()
  })
  onScopeDispose(stop)
  return focus
}
