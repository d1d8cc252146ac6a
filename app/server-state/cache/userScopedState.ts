import type { SendSnapshot, SentAttachment } from '../sending/sendSnapshot'

export type UnsentMessage = Pick<SendSnapshot, 'workspaceId' | 'conversationId' | 'content' | 'mention'> & {
  /** Chosen for the conversation that the message should begin. */
  brainId?: string | null
  /** When it was sent, if it was: it may have arrived without a confirmation. */
  createdAt?: string
  attachments?: readonly (Omit<SentAttachment, 'url'> & { url?: string })[]
}

export interface ForgottenWorkspace {
  uid: string
  workspaceId: string
  conversationIds: readonly string[]
  /** The person has deleted or left it; else it was taken from them. */
  isOwnDeletion: boolean
}

type ConversationListener = (conversationId: string, isOwnDeletion: boolean) => unknown

const conversationListeners = new Set<ConversationListener>()
const workspaceListeners = new Set<(workspace: ForgottenWorkspace) => void>()
const unsentListeners = new Set<(uid: string, unsent: readonly UnsentMessage[]) => void>()
const unsentSources = new Set<() => readonly UnsentMessage[]>()

/** Rooms that keep something about conversations outside the query cache drop it here. */
export function onConversationForgotten(listener: ConversationListener) {
  conversationListeners.add(listener)
}

/** Called when a conversation is deleted or lost; does no harm where nothing was kept. */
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

/** These messages could not be sent: whoever keeps what people write takes them back. */
export function onMessagesUnsent(listener: (uid: string, unsent: readonly UnsentMessage[]) => void) {
  unsentListeners.add(listener)
}

export function returnUnsentMessages(uid: string, unsent: readonly UnsentMessage[]) {
  for (const listener of unsentListeners) listener(uid, unsent)
}

/** Tells what would be lost if the page ended now. The result ends that. */
export function registerUnsentSource(source: () => readonly UnsentMessage[]) {
  unsentSources.add(source)
  return () => {
    unsentSources.delete(source)
  }
}

export const allUnsentMessages = () => [...unsentSources].flatMap((source) => source())
