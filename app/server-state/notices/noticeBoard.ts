/** What people are told when something happens outside the screen in front of them. */
export interface NoticeBoard {
  answerFinished: (conversationId: string, modelName: string | undefined) => void
  /** The conversation is open now, or gone: nobody needs to be told any more. */
  dismissAnswer: (conversationId: string) => void
  workspaceInvitation: (invitationId: string) => void
  brainDetached: (brainName: string, wasDeleted: boolean) => void
  workspaceLost: () => void
  conversationLost: () => void
  /** Live events don't get through; what is on screen is read at intervals. */
  eventsMissing: () => void
  serviceError: (message: string) => void
}

let board: NoticeBoard | undefined
const waiting: ((board: NoticeBoard) => void)[] = []

/** Called by the frame, once it can show notices. */
export function showNoticesOn(newBoard: NoticeBoard) {
  board = newBoard
  for (const notice of waiting.splice(0)) notice(newBoard)
}

/** What happens while the page still loads is told as soon as it can be. */
export function tell(notice: (board: NoticeBoard) => void) {
  if (board) notice(board)
  else waiting.push(notice)
}
