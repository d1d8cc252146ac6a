import { isClientError } from '@api/ClientError'
import type { CustomInstructions } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { usePrivateQuery } from '../cache/usePrivateQuery'
import { personalizationQueryKeys } from './accountQueryKeys'

/** Null for somebody who has never saved any. */
export function useCustomInstructionsQuery() {
  return usePrivateQuery<CustomInstructions | null>({}, (uid) => ({
    queryKey: personalizationQueryKeys.customInstructions(uid),
    read: (api, call) =>
      api.getCurrentUserCustomInstructions(call).catch((error: unknown) => {
        if (isClientError(error) && error.status === 404) return null
        throw error
      }),
    staleMinutes: 5,
  }))
}

export function useUpdateCustomInstructionsMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<CustomInstructions>({
    request: (api, instructions) => api.updateCurrentUserCustomInstructions(instructions),
    async succeed(uid, _, instructions) {
      const queryKey = personalizationQueryKeys.customInstructions(uid)
      await queryClient.cancelQueries({ queryKey })
      queryClient.setQueryData(queryKey, instructions)
    },
  })
}
