import { ref, shallowRef, watch } from 'vue'
import type { MessageIndexGroup } from '../message-index/messageIndex'
import { useChatMessageIndexState } from '../message-index/useChatMessageIndexState'

/** State reported by the transcript to the message index. */
export function useTranscriptIndex() {
  const groups = shallowRef<MessageIndexGroup[]>([])
  const activeKey = ref<string | null>(null)
  const onScreenKeys = shallowRef<string[]>([])
  const { entryCount, isDrawerOpen } = useChatMessageIndexState()

  watch(groups, () => {
    entryCount.value = groups.value.reduce((sum, group) => sum + group.entries.length, 0)
  })

  return {
    groups,
    activeKey,
    onScreenKeys,
    clear() {
      groups.value = []
      activeKey.value = null
      onScreenKeys.value = []
      isDrawerOpen.value = false
    },
  }
}
