import type { OmbrixClient } from '@api/client'
import { userProfile } from '@api/recordSchemas'
import type { UserProfile } from '@api/records'
import { useService } from '@/foundation/runtime/services'
import { write } from '../cache/cacheWriters'
import { fieldChange } from '../cache/fieldChange'
import { optimisticChange } from '../cache/optimisticChange'
import { persistQueries } from '../cache/persistence'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { type ReactiveFlag, usePrivateQuery } from '../cache/usePrivateQuery'
import { userProfileQueryKeys } from '../query-keys/accountQueryKeys'

type ProfileChanges = Parameters<OmbrixClient['updateCurrentUser']>[0]
type UpdatedUser = Awaited<ReturnType<OmbrixClient['updateCurrentUser']>>

export function useCurrentUserProfileQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<UserProfile>({ enabled }, (uid) => ({
    queryKey: userProfileQueryKeys.byUser(uid),
    follows: ['profile'],
    read: (api, call) => api.getCurrentUserProfile(call),
    store: { in: 'userProfile', as: userProfile },
  }))
}

export function useUpdateCurrentUserMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<ProfileChanges, UpdatedUser>({
    mutationKey: userProfileQueryKeys.update(),
    scope: { id: 'user-profile' },
    request: (api, changes) => api.updateCurrentUser(changes),
    optimistic(uid, { name, locale }) {
      const queryKey = userProfileQueryKeys.byUser(uid)
      const fields = { ...(name !== undefined && { name }), ...(locale !== undefined && { locale }) }
      return optimisticChange<UserProfile>(queryClient, {
        ...fieldChange(fields, queryClient.getQueryData<UserProfile>(queryKey)),
        uid,
        concerns: queryKey,
      })
    },
    succeed(uid, { createdAt: _, ...user }) {
      // A later change is on its way, and its response includes this one.
      if (queryClient.isMutating({ mutationKey: userProfileQueryKeys.update() }) > 1) return
      const queryKey = userProfileQueryKeys.byUser(uid)
      write<UserProfile>(queryClient, uid, queryKey, ({ joinedAt }) => ({ ...user, joinedAt }))
      return persistQueries(queryClient, { queryKey, exact: true })
    },
  })
}
