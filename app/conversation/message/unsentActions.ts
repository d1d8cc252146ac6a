import { type InjectionKey, inject, provide } from 'vue'

/** What can be done with a message that was not sent. Each takes its local id. */
export interface UnsentActions {
  retry: (localMessageId: string) => unknown
  edit: (localMessageId: string) => unknown
  remove: (localMessageId: string) => unknown
}

const UNSENT_ACTIONS: InjectionKey<UnsentActions> = Symbol('unsent-message-actions')

export function provideUnsentActions(actions: UnsentActions) {
  provide(UNSENT_ACTIONS, actions)
}

export const injectUnsentActions = () => inject(UNSENT_ACTIONS, null)
