import { computed, watch } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useAnswererName } from '@/models/catalogue/useAnswererName'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { announce } from '@/ui/status/announce'

/** Says who answers and how it ends. A failed answer brings its own alert. */
export function useAnswerAnnouncements(messages: () => readonly ChatMessage[]) {
  const { answererName } = useAnswererName()
  const answer = computed(() => messages().findLast((message) => message.role === 'ASSISTANT'))

  watch(
    () => answer.value?.status,
    (status, before) => {
      const model = answererName(answer.value?.modelName)
      if (status === 'PENDING') announce(translate('model-is-answering', { model }))
      else if (before !== 'PENDING') return
      else if (status === 'COMPLETED') announce(translate('answered-by-model', { model }))
      else if (status === 'CANCELLED') announce(translate('answer-stopped'))
    },
  )
}
