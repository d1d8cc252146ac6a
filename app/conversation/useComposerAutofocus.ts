import { whenever } from '@vueuse/core'
import { nextTick, type Ref, watch } from 'vue'
import { canAutofocusComposer } from '../composer/canAutofocusComposer'
import { isSameConversation } from '../server-state/conversationIds'
import { useSelectedConversation } from '../server-state/useSelectedConversation'
import { isEditableTarget } from '../shell/foundation/shortcutChord'

/** Whoever opens a conversation can write at once, unless they are writing elsewhere. */
export function useComposerAutofocus(composer: Readonly<Ref<{ focus: (position?: 'end') => void } | null>>) {
  const { selectedConversationId } = useSelectedConversation()

  function focus() {
    if (canAutofocusComposer() && !isEditableTarget(document.activeElement)) composer.value?.focus('end')
  }

  // The editor may come after the page.
  whenever(composer, focus, { once: true })
  watch(selectedConversationId, async (next, previous) => {
    if (isSameConversation(previous, next)) return
    await nextTick()
    focus()
  })
}
