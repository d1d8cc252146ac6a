import type { Lab } from '@api/records'
import type { QueryClient } from '@tanstack/vue-query'
import { councilQueryKeys, researchQueryKeys } from '../query-keys/laboratoryQueryKeys'

/** The key of the list that holds a lab's conversations, when the parent is one of the person's labs. */
export function findLabConversations(queryClient: QueryClient, uid: string, parentId: string) {
  return [councilQueryKeys, researchQueryKeys]
    .find((keys) => queryClient.getQueryData<Lab | null>(keys.lab(uid))?.id === parentId)
    ?.conversations(uid)
}
