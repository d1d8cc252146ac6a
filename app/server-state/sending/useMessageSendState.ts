import { createMessageSendState, type MessageSendState } from './sendState'

let shared: MessageSendState | undefined

/** The one store of the user's sends. Screens use `useMessageSendOperations`. */
export function useMessageSendState(): MessageSendState {
  shared ??= createMessageSendState()
  return shared
}
