import type { QueryClient } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { favoriteModelsQueryKeys } from '@/server-state/query-keys/modelQueryKeys'
import { mockApi, startSignedInApp, use } from '@/server-state/testing/signedInApp'
import { favoritePayloadFromNames } from './favoriteOrder'
import { useChangeFavoriteModelsMutation } from './useFavoriteModels'

const queryKey = favoriteModelsQueryKeys.list('sara')
let cache: QueryClient

beforeEach(() => {
  cache = startSignedInApp().queryClient
  cache.setQueryData(queryKey, ['a'])
})

const listed = (...names: string[]) => ({ models: favoritePayloadFromNames(names) })
const adding = (name: string) => ({
  change: (names: string[]) => [...names, name],
  undo: (names: string[]) => names.filter((other) => other !== name),
})

test('changes are made in turn to the list as it is by then', async () => {
  const calls = mockApi('getCurrentUserFavoriteModels', 'setFavoriteModels')
  const { mutate } = use(useChangeFavoriteModelsMutation)
  mutate(adding('b'))
  mutate(adding('c'))
  expect(cache.getQueryData(queryKey)).toEqual(['a', 'b', 'c'])
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  await calls[0]!.resolve(listed('a', 'from-another-device'))
  expect(calls[1]!.sent).toEqual([listed('a', 'from-another-device', 'b')])
  await calls[1]!.resolve(listed('a', 'from-another-device', 'b'))
  expect(cache.getQueryData(queryKey)).toEqual(['a', 'b', 'c'])

  await vi.waitFor(() => expect(calls).toHaveLength(3))
  await calls[2]!.resolve(listed('a', 'from-another-device', 'b'))
  await calls[3]!.reject(new Error('refused'))
  expect(cache.getQueryData(queryKey)).toEqual(['a', 'b'])
})
