import { computed, watch } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { maskPersonalInfo } from '@/foundation/preferences/useHidePersonalInfo'
import { useAnswererName } from '@/models/catalogue/useAnswererName'
import type { ChatMessage } from '@/server-state/messages/chatMessage'
import { errorText } from '@/ui/errors/errorText'
import { announce } from '@/ui/status/announce'
import { messageRowKey } from '../transcript-rows/transcriptRows'

interface TranscriptAnnouncementOptions {
  /** Oldest first. */
  messages: () => readonly ChatMessage[]
  viewerId: () => string | null | undefined
}

/** Says who answers, how it ends, and who else has written. */
export function useTranscriptAnnouncements({ messages, viewerId }: TranscriptAnnouncementOptions) {
  const { answererName } = useAnswererName()
  const answer = computed(() => messages().findLast((message) => message.role === 'ASSISTANT'))
  /** The new answer gets its own id. If the request fails, the old one is back, which is no news. */
  let replacedId: string | undefined

  watch(
    [
      () => (answer.value?.streamError ? 'FAILED' : answer.value?.status),
      () => answer.value && messageRowKey(answer.value),
    ],
    ([status, key], [before, previousKey]) => {
      const model = answererName(answer.value?.modelName)
      if (status === 'PENDING') {
        if (before === 'COMPLETED' && key === previousKey) replacedId = answer.value?.id
        announce(translate('model-is-answering', { model }))
      } else if (before !== 'PENDING' || key !== previousKey || answer.value?.id === replacedId) return
      else if (status === 'COMPLETED') announce(translate('answered-by-model', { model }))
      else if (status === 'CANCELLED') announce(translate('answer-stopped'))
      else if (status === 'FAILED') {
        const error = answer.value?.streamError
        announce(`${translate('generation-failed')}. ${error?.message ? errorText(error) : ''}`)
      }
    },
  )

  watch(
    () => messages().at(-1),
    (message, before) => {
      // The first page, an older one and a removal bring nothing new.
      if (!message || !before || message.createdAt <= before.createdAt) return
      if (message.role !== 'USER' || message.userId === viewerId()) return
      const name = maskPersonalInfo(message.userName?.trim()) || translate('member')
      announce(translate('new-message-from', { name }))
    },
  )
}
