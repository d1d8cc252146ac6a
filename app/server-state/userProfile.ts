import type { UserProfile } from '../../api/records'
import { userProfileQueryKeys } from './accountQueryKeys'
import { type ReactiveFlag, usePrivateQuery } from './usePrivateQuery'

export function useCurrentUserProfileQuery(enabled?: ReactiveFlag) {
  return usePrivateQuery<UserProfile>({ enabled }, (uid) => ({
    queryKey: userProfileQueryKeys.byUser(uid),
    read: (api, call) => api.getCurrentUserProfile(call),
    staleMinutes: 5,
    store: 'userProfile',
  }))
}
