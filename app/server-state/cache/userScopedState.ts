import type { SendSnapshot, SentAttachment } from '../sending/sendSnapshot'

export type UnsentMessage = Pick<SendSnapshot, 'workspaceId' | 'conversationId' | 'content' | 'mention'> & {
  kind?: SendSnapshot['kind']
  /** Chosen for the conversation that the message should begin. */
  brainId?: string | null
  /** Set if it was sent: it may have arrived without a response. */
  createdAt?: string
  attachments?: readonly (Omit<SentAttachment, 'url'> & { url?: string })[]
}

export interface ForgottenWorkspace {
  uid: string
  workspaceId: string
  conversationIds: readonly string[]
  /** True if the user deleted or left it, false if access was revoked. */
  isOwnDeletion: boolean
}

type ConversationListener = (conversationId: string, isOwnDeletion: boolean) => unknown

// Not VueUse's `createEventHook`: it would drop listeners of long-lived stores with the component that made them.
const conversationListeners = new Set<ConversationListener>()
const workspaceListeners = new Set<(workspace: ForgottenWorkspace) => void>()
const unsentListeners = new Set<(uid: string, unsent: readonly UnsentMessage[]) => void>()
const unsentSources = new Set<() => readonly UnsentMessage[]>()

/** Register here to drop conversation state that lives outside the query cache. */
export function onConversationForgotten(listener: ConversationListener) {
  conversationListeners.add(listener)
}

/** Call when a conversation is deleted or access to it is lost. Safe to call twice. */
export function forgetConversationState(conversationId: string, isOwnDeletion: boolean) {
  for (const listener of conversationListeners) listener(conversationId, isOwnDeletion)
}

export function onWorkspaceForgotten(listener: (workspace: ForgottenWorkspace) => void) {
  workspaceListeners.add(listener)
}

export function forgetWorkspaceState(workspace: ForgottenWorkspace) {
  for (const id of workspace.conversationIds) forgetConversationState(id, workspace.isOwnDeletion)
  for (const listener of workspaceListeners) listener(workspace)
}

/** Called with messages that could not be sent, to keep them as drafts. */
export function onMessagesUnsent(listener: (uid: string, unsent: readonly UnsentMessage[]) => void) {
  unsentListeners.add(listener)
}

export function returnUnsentMessages(uid: string, unsent: readonly UnsentMessage[]) {
  for (const listener of unsentListeners) listener(uid, unsent)
}

/**
 * Registers a source of unsent messages, which are saved when the page closes. Returns a function that
 * unregisters it.
 */
export function registerUnsentSource(source: () => readonly UnsentMessage[]) {
  unsentSources.add(source)
  return () => {
    unsentSources.delete(source)
  }
}

export const allUnsentMessages = () => [...unsentSources].flatMap((source) => source())
