import { computed, watch } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useAnswererName } from '@/models/catalogue/useAnswererName'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { announce } from '@/ui/status/announce'
import { isComment } from './transcriptRows'

/** Says who answers and when the answer is there. A failed answer brings its own alert. */
export function useAnswerAnnouncements(messages: () => readonly ChatMessage[]) {
  const { answererName } = useAnswererName()
  const answer = computed(() => {
    const latest = messages().findLast((message) => !isComment(message))
    return latest?.role === 'ASSISTANT' ? latest : undefined
  })

  watch(
    () => answer.value?.status,
    (status, before) => {
      const model = answererName(answer.value?.modelName)
      if (status === 'PENDING') announce(translate('model-is-answering', { model }))
      else if (status === 'COMPLETED' && before === 'PENDING')
        announce(translate('answered-by-model', { model }))
    },
  )
}
