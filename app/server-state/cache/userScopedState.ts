import type { SendSnapshot } from '../sending/sendSnapshot'

export type UnsentMessage = Pick<SendSnapshot, 'workspaceId' | 'conversationId' | 'content'>

export interface ForgottenWorkspace {
  uid: string
  workspaceId: string
  conversationIds: readonly string[]
}

const conversationListeners = new Set<(conversationId: string) => unknown>()
const workspaceListeners = new Set<(workspace: ForgottenWorkspace) => void>()
const unsentListeners = new Set<(uid: string, unsent: readonly UnsentMessage[]) => void>()

/** Rooms that keep something about conversations outside the query cache drop it here. */
export function onConversationForgotten(listener: (conversationId: string) => unknown) {
  conversationListeners.add(listener)
}

/** Called when a conversation is deleted or lost; does no harm where nothing was kept. */
export function forgetConversationState(conversationId: string) {
  for (const listener of conversationListeners) listener(conversationId)
}

export function onWorkspaceForgotten(listener: (workspace: ForgottenWorkspace) => void) {
  workspaceListeners.add(listener)
}

export function forgetWorkspaceState(workspace: ForgottenWorkspace) {
  for (const conversationId of workspace.conversationIds) forgetConversationState(conversationId)
  for (const listener of workspaceListeners) listener(workspace)
}

/** These messages could not be sent: whoever keeps what people write takes them back. */
export function onMessagesUnsent(listener: (uid: string, unsent: readonly UnsentMessage[]) => void) {
  unsentListeners.add(listener)
}

export function returnUnsentMessages(uid: string, unsent: readonly UnsentMessage[]) {
  for (const listener of unsentListeners) listener(uid, unsent)
}
