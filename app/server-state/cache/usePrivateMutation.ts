import { mayHaveWorked } from '@api/ClientError'
import { checkCaller, type OmbrixClient } from '@api/client'
import {
  type MutationFunctionContext,
  type MutationKey,
  type MutationScope,
  useMutation,
} from '@tanstack/vue-query'
import { useService } from '@/foundation/runtime/services'
import { useAuthState } from '@/session/state/useAuthState'
import type { OptimisticUpdate } from './optimisticChange'
import { readAgain } from './readAgain'

interface PrivateMutation<Variables, Result> {
  mutationKey?: MutationKey
  /** Requests with the same scope id are sent one after the other. */
  scope?: MutationScope
  request: (api: OmbrixClient, variables: Variables) => Promise<Result>
  /** Updates the cache before the request is sent. */
  optimistic?: (uid: string, variables: Variables) => OptimisticUpdate | undefined
  /** Updates the cache. Skipped when another user has signed in meanwhile. */
  succeed?: (uid: string, result: Result, variables: Variables) => unknown
}

interface Start {
  uid: string
  update?: OptimisticUpdate
}

/** Who began each mutation. With a `scope`, its turn may come after that person has left. */
const callers = new WeakMap<MutationFunctionContext, string>()

/** A mutation for the signed-in user. */
export function usePrivateMutation<Variables = void, Result = void>({
  mutationKey,
  scope,
  request,
  optimistic,
  succeed,
}: PrivateMutation<Variables, Result>) {
  const api = useService('$api')
  const queryClient = useService('$queryClient')
  const { uid } = useAuthState()
  return useMutation<Result, Error, Variables, Start>(
    {
      mutationKey,
      scope,
      async mutationFn(variables, mutation) {
        checkCaller(callers.get(mutation), uid.value)
        return request(api, variables)
      },
      onMutate(variables, mutation) {
        callers.set(mutation, uid.value)
        return { uid: uid.value, update: optimistic?.(uid.value, variables) }
      },
      onError(error, _variables, start) {
        start?.update?.fail(error)
        if (mayHaveWorked(error))
          void readAgain(queryClient, { predicate: ({ meta }) => meta?.private === true })
      },
      async onSuccess(result, variables, start) {
        start.update?.succeed()
        start.update = undefined
        if (start.uid === uid.value) await succeed?.(start.uid, result, variables)
      },
      // Offline, fail at once instead of pausing until the connection is back.
      networkMode: 'always',
      shallow: true,
    },
    queryClient,
  )
}
