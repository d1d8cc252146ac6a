import { showNotice } from '../notices/noticeBoard'
import { waitsForAnswer } from './sendLifecycle'
import type { MessageSendState } from './sendState'

/** The person may be elsewhere when a message fails. */
export function announceFailures({ lifecycle }: MessageSendState) {
  const underWay = new Set<string>()
  lifecycle.subscribe(() => {
    for (const operation of lifecycle.list()) {
      const { currentTrackingId, status, isRestored } = operation
      if (status === 'PENDING' && !isRestored) underWay.add(currentTrackingId)
      else if (underWay.delete(currentTrackingId) && status === 'FAILED' && !waitsForAnswer(operation))
        showNotice((board) => board.messageFailed(operation))
    }
  })
}
