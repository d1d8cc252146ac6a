export interface ForgottenWorkspace {
  uid: string
  workspaceId: string
  conversationIds: readonly string[]
  /** True if the user deleted or left it, false if access was revoked. */
  isOwnDeletion: boolean
}

type ConversationListener = (conversationId: string, isOwnDeletion: boolean, title?: string) => unknown

// Not VueUse's `createEventHook`: it would drop listeners of long-lived stores with the component that made them.
const conversationListeners = new Set<ConversationListener>()
const workspaceListeners = new Set<(workspace: ForgottenWorkspace) => void>()

/** Register here to drop conversation state that lives outside the query cache. */
export function onConversationForgotten(listener: ConversationListener) {
  conversationListeners.add(listener)
}

/** Call when a conversation is deleted or access to it is lost. Safe to call twice. */
export function forgetConversationState(conversationId: string, isOwnDeletion: boolean, title?: string) {
  for (const listener of conversationListeners) listener(conversationId, isOwnDeletion, title)
}

export function onWorkspaceForgotten(listener: (workspace: ForgottenWorkspace) => void) {
  workspaceListeners.add(listener)
}

export function forgetWorkspaceState(workspace: ForgottenWorkspace) {
  for (const id of workspace.conversationIds) forgetConversationState(id, workspace.isOwnDeletion)
  for (const listener of workspaceListeners) listener(workspace)
}
