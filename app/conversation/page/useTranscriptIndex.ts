import { ref, shallowRef, watch } from 'vue'
import type { MessageIndexGroup } from '../message-index/messageIndex'
import { useChatMessageIndexState } from '../message-index/useChatMessageIndexState'

/** What the transcript tells its index: the own messages, the one being read and those in view. */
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
