import { isClientError } from '@api/ClientError'
import type { CallOptions, OmbrixClient } from '@api/client'
import type { CustomInstructions } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { write } from '../cache/cacheWriters'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { usePrivateQuery } from '../cache/usePrivateQuery'
import { personalizationQueryKeys } from '../query-keys/accountQueryKeys'

/** Null until the user saves some. */
export function useCustomInstructionsQuery() {
  return usePrivateQuery<CustomInstructions | null>({}, (uid) => ({
    queryKey: personalizationQueryKeys.customInstructions(uid),
    follows: ['instructions'],
    read: readInstructions,
    // There are no events for changes on another device.
    staleMinutes: 0,
  }))
}

/** Pass only the changed fields. The others are read first, since another device may have changed them. */
export function useUpdateCustomInstructionsMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<Partial<CustomInstructions>, CustomInstructions>({
    scope: { id: 'custom-instructions' },
    async request(api, changes) {
      const instructions = { ...normalizeInstructions(await readInstructions(api)), ...changes }
      await api.updateCurrentUserCustomInstructions(instructions)
      return instructions
    },
    succeed(uid, instructions) {
      const queryKey = personalizationQueryKeys.customInstructions(uid)
      write<CustomInstructions | null>(queryClient, uid, queryKey, () => instructions)
    },
  })
}

export const normalizeInstructions = (stored?: Partial<CustomInstructions> | null): CustomInstructions => ({
  callName: stored?.callName ?? '',
  occupation: stored?.occupation ?? '',
  traits: stored?.traits ?? [],
  extra: stored?.extra ?? '',
  active: stored?.active ?? false,
})

const readInstructions = (api: OmbrixClient, call?: CallOptions) =>
  api.getCurrentUserCustomInstructions(call).catch((error: unknown) => {
    if (isClientError(error) && error.status === 404) return null
    throw error
  })
