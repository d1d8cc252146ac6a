import { showNotice } from '../notices/noticeBoard'
import { waitsForAnswer } from './sendLifecycle'
import type { MessageSendState } from './sendState'

/** The person may be elsewhere when a message fails. After an expired session, somebody else may come next. */
export function announceFailures(sends: MessageSendState) {
  const underWay = new Set<string>()
  sends.lifecycle.subscribe(() => {
    for (const operation of sends.lifecycle.list()) {
      const { currentTrackingId, status, isRestored } = operation
      if (status === 'PENDING' && !isRestored) underWay.add(currentTrackingId)
      else if (underWay.delete(currentTrackingId) && status === 'FAILED' && !waitsForAnswer(operation)) {
        if (sends.ownerUid) showNotice((board) => board.messageFailed(operation))
      }
    }
  })
}
