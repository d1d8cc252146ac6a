import { useService } from '@/foundation/runtime/services'
import { conversationQueryKeys } from '../query-keys/conversationQueryKeys'

/** Reads the record anew. A refusal is treated like any other loss of access. */
export const readConversation = (uid: string, id: string) =>
  useService('$api')
    .getSingleConversation(id)
    .catch((error) =>
      useService('$accessLossReconciler').onQueryCacheError(error, {
        queryKey: conversationQueryKeys.detail(uid, id),
      }),
    )
