import { isClientError } from '@api/ClientError'
import type { Asset, AssetPage } from '@api/records'
import { createEventHook } from '@vueuse/core'
import { useService } from '@/foundation/runtime/services'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { type ReactiveFlag, usePrivatePages } from '../cache/usePrivateQuery'
import { type AssetPages, findAsset, withAsset, withAssetBack, withoutAsset } from './assetPages'
import { assetQueryKeys } from './assetQueryKeys'
import { forgetLocalPicture } from './localPictures'

const PAGE_SIZE = 30

const assetDeleted = createEventHook<string>()
/** Passes the id of each file deleted in this tab. The listener is removed with the calling scope. */
export const onAssetDeleted = assetDeleted.on

/** Every file that the person has uploaded, the newest first. */
export function useUserAssetsQuery(enabled?: ReactiveFlag) {
  return usePrivatePages<AssetPage, number>({ enabled }, (uid) => ({
    queryKey: assetQueryKeys.list(uid),
    read: (api, page, call) => api.getAssetsByUser({ page, limit: PAGE_SIZE }, call),
    initialPageParam: 1,
    getNextPageParam: ({ totalPages }, _pages, page) => (page < totalPages ? page + 1 : undefined),
    countAll: ({ totalItems }) => totalItems,
  }))
}

export function useUploadAttachmentMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<{ file: File; signal?: AbortSignal }, Asset>({
    request: (api, { file, signal }) => api.uploadAttachmentFile({ file }, { signal }),
    async succeed(uid, asset) {
      const queryKey = assetQueryKeys.list(uid)
      const state = queryClient.getQueryState<AssetPages>(queryKey)
      const isFirstLoad = state?.fetchStatus === 'fetching' && !state.data
      if (!isFirstLoad) await queryClient.cancelQueries({ queryKey, exact: true })
      queryClient.setQueryData<AssetPages>(queryKey, (data) => data && withAsset(data, asset))
      await queryClient.invalidateQueries({ queryKey, exact: true, refetchType: 'none' })
    },
  })
}

export function useDeleteAssetMutation() {
  const queryClient = useService('$queryClient')
  const mutationKey = [...assetQueryKeys.all, 'delete']
  return usePrivateMutation<string>({
    mutationKey,
    request: (api, assetId) => api.deleteAsset(assetId),
    optimistic(uid, assetId) {
      const queryKey = assetQueryKeys.list(uid)
      const change = (apply: (data: AssetPages) => AssetPages) =>
        queryClient.setQueryData<AssetPages>(queryKey, (data) => data && apply(data))
      void queryClient.cancelQueries({ queryKey, exact: true })
      const place = findAsset(queryClient.getQueryData(queryKey), assetId)
      if (!place) return
      change((data) => withoutAsset(data, assetId))
      return {
        succeed() {},
        fail(error) {
          const isGone = isClientError(error) && error.status === 404
          if (!isGone) change((data) => withAssetBack(data, place))
          // Without a response, the file may or may not be deleted.
          void queryClient.invalidateQueries({ queryKey, exact: true })
        },
      }
    },
    // The later pages have moved up by one. A file that is still being deleted must not come back meanwhile.
    succeed(uid, _result, assetId) {
      forgetLocalPicture(assetId)
      void assetDeleted.trigger(assetId)
      const refetchType = queryClient.isMutating({ mutationKey }) > 1 ? 'none' : 'active'
      void queryClient.invalidateQueries({ queryKey: assetQueryKeys.list(uid), exact: true, refetchType })
    },
  })
}
