import { createMessageSendState, type MessageSendState } from './sendState'

let shared: MessageSendState | undefined

/** A singleton. Screens use `useMessageSendOperations`. */
export function useMessageSendState(): MessageSendState {
  shared ??= createMessageSendState()
  return shared
}
