import type { SendOperation } from '../sending/sendLifecycle'

/** Notices about things that happen off screen. */
export interface NoticeBoard {
  answerFinished: (conversationId: string, modelName: string | undefined) => void
  answerFailed: (conversationId: string) => void
  /** The conversation was opened or deleted. */
  dismissAnswer: (conversationId: string) => void
  /** Shown unless its conversation is open. */
  messageFailed: (message: SendOperation) => void
  workspaceInvitation: (invitationId: string) => void
  brainDetached: (brainName: string, wasDeleted: boolean) => void
  workspaceLost: (workspaceName: string) => void
  conversationLost: () => void
  /** The socket can't connect; the open conversation is polled. */
  eventsMissing: () => void
  serviceError: (message: string) => void
}

let board: NoticeBoard | undefined
const waiting: ((board: NoticeBoard) => void)[] = []

/** Called by the shell once it can show notices. */
export function showNoticesOn(newBoard: NoticeBoard) {
  board = newBoard
  for (const notice of waiting.splice(0)) notice(newBoard)
}

/** Queues the notice until a board is ready. */
export function showNotice(notice: (board: NoticeBoard) => void) {
  if (board) notice(board)
  else waiting.push(notice)
}
