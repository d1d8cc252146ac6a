/** What people are told when something happens outside the screen in front of them. */
export interface NoticeBoard {
  answerFinished: (conversationId: string, modelName: string | undefined) => void
  /** The conversation is open now: nobody needs to be told any more. */
  conversationOpened: (conversationId: string) => void
  workspaceInvitation: (invitationId: string) => void
  brainDetached: (brainName: string, wasDeleted: boolean) => void
  workspaceLost: () => void
  conversationLost: () => void
  serviceError: (message: string) => void
}

let board: NoticeBoard | undefined

/** Called by the frame, which can show notices. */
export function showNoticesOn(newBoard: NoticeBoard) {
  board = newBoard
}

export function noticeBoard(): NoticeBoard | undefined {
  return board
}
