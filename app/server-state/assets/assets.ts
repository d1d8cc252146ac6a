import { isClientError } from '@api/ClientError'
import type { Asset, AssetPage } from '@api/records'
import { createEventHook } from '@vueuse/core'
import { useService } from '@/foundation/runtime/services'
import { write } from '../cache/cacheWriters'
import { optimisticChange } from '../cache/optimisticChange'
import { usePrivateMutation } from '../cache/usePrivateMutation'
import { type ReactiveFlag, usePrivatePages } from '../cache/usePrivateQuery'
import { assetQueryKeys } from '../query-keys/assetQueryKeys'
import { type AssetPages, findAsset, withAsset, withAssetBack, withoutAsset } from './assetPages'
import { deletedFiles, forgetLocalPicture } from './localPictures'

const PAGE_SIZE = 30

const assetDeleted = createEventHook<string>()
/** Passes the id of each file deleted in this tab. The listener is removed with the calling scope. */
export const onAssetDeleted = assetDeleted.on

/** Every file that the person has uploaded, the newest first. */
export function useUserAssetsQuery(enabled?: ReactiveFlag) {
  return usePrivatePages<AssetPage, number>({ enabled }, (uid) => ({
    queryKey: assetQueryKeys.list(uid),
    follows: ['asset'],
    // There are no events for changes on another device.
    staleMinutes: 0,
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
    succeed: (uid, asset) =>
      write<AssetPages>(queryClient, uid, assetQueryKeys.list(uid), (data) => withAsset(data, asset)),
  })
}

export function useDeleteAssetMutation() {
  const queryClient = useService('$queryClient')
  return usePrivateMutation<string>({
    request: (api, assetId) => api.deleteAsset(assetId),
    optimistic(uid, assetId) {
      const concerns = assetQueryKeys.list(uid)
      const place = findAsset(queryClient.getQueryData(concerns), assetId)
      const { succeed, fail } = optimisticChange<AssetPages>(queryClient, {
        uid,
        concerns,
        apply: (data) => withoutAsset(data, assetId),
        revert: (data) => (place ? withAssetBack(data, place) : data),
      })
      const isGone = (error: unknown) => isClientError(error) && error.status === 404
      return { succeed, fail: (error) => (isGone(error) ? succeed() : fail()) }
    },
    succeed(_uid, _result, assetId) {
      deletedFiles.add(assetId)
      forgetLocalPicture(assetId)
      void assetDeleted.trigger(assetId)
    },
  })
}
