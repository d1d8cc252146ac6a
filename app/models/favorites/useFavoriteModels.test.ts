import type { QueryClient } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { favoriteModelsQueryKeys } from '@/server-state/models/modelQueryKeys'
import { mockApi, startSignedInApp, use } from '@/server-state/testing/signedInApp'
import { favoritePayloadFromNames } from './favoriteOrder'
import { useSetFavoriteModelsMutation } from './useFavoriteModels'

const queryKey = favoriteModelsQueryKeys.list('sara')
let cache: QueryClient

beforeEach(() => {
  cache = startSignedInApp().queryClient
  cache.setQueryData(queryKey, ['a'])
})

test('changes are sent in turn, and only the answer to the latest counts', async () => {
  const calls = mockApi('setFavoriteModels')
  const { mutate } = use(useSetFavoriteModelsMutation)
  mutate({ modelNames: ['a', 'b'] })
  mutate({ modelNames: ['a', 'b', 'gone'] })
  expect(cache.getQueryData(queryKey)).toEqual(['a', 'b', 'gone'])
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  await calls[0]?.resolve({ models: favoritePayloadFromNames(['a', 'b']) })
  expect(cache.getQueryData(queryKey)).toEqual(['a', 'b', 'gone'])
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  // The service no longer has one of them.
  await calls[1]?.resolve({ models: favoritePayloadFromNames(['a', 'b']).reverse() })
  expect(cache.getQueryData(queryKey)).toEqual(['a', 'b'])
})
