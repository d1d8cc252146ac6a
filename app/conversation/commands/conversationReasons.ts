import type { Conversation } from '@api/records'

export interface ConversationStanding {
  /** Missing on a new chat, under a provisional id, and when it is gone. */
  conversation: Pick<Conversation, 'workspaceId' | 'status' | 'isPinned'> | undefined
  isOwner: boolean
  canManage: boolean
  hasFolders: boolean
}

type Reasons = Record<'rename' | 'share' | 'export' | 'pin' | 'unpin' | 'move' | 'delete', string | null>

/** Why each command on the open conversation can't run; null for those that can. */
export function conversationReasons(standing: ConversationStanding): Reasons {
  const { conversation, isOwner, canManage, hasFolders } = standing
  const noChat = conversation ? null : 'no-chat'
  // Lab conversations have no workspace and belong to the current user.
  const hasWorkspace = !!conversation?.workspaceId
  const notManager = noChat ?? unless(canManage || !hasWorkspace, 'admins-only')
  return {
    rename: noChat,
    share:
      noChat ??
      unless(hasWorkspace, 'chat-only') ??
      unless(isOwner, 'owner-only') ??
      unless(conversation?.status === 'IDLE', 'chat-busy'),
    export: noChat,
    pin: notManager ?? unless(!conversation?.isPinned, 'already-pinned'),
    unpin: notManager ?? unless(!!conversation?.isPinned, 'not-pinned'),
    move: noChat ?? unless(hasFolders, 'no-folders'),
    delete: notManager,
  }
}

export const unless = (isFine: boolean, reason: string) => (isFine ? null : reason)
