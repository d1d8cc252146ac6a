// @vitest-environment happy-dom
import { ClientError } from '@api/ClientError'
import { afterEach, expect, test, vi } from 'vitest'
import { useCurrentUserProfileQuery, useUpdateCurrentUserMutation } from '../account/userProfile'
import { mockApi, soon, startSignedInApp, use } from '../testing/signedInApp'
import { useWorkspaceListQuery } from '../workspaces/workspaceQueries'
import { usePrivatePages } from './usePrivateQuery'

afterEach(() => vi.useRealTimers())

test.each([
  [429, 3],
  [503, 3],
  [403, 2],
])('after a %i on a later read, there are %i reads', async (status, count) => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const { queryClient } = startSignedInApp()
  const calls = mockApi('getAllWorkspaces')
  const { data } = use(() => useWorkspaceListQuery())
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  await calls[0]!.resolve([])
  void queryClient.invalidateQueries()
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  await calls[1]!.reject(new ClientError('http', 'no', { status }))
  vi.advanceTimersByTime(20_000)
  await soon()
  expect(calls).toHaveLength(count)
  expect(data.value).toEqual([])
})

const useFiles = () =>
  usePrivatePages({}, (uid) => ({
    queryKey: ['files', uid],
    follows: [],
    initialPageParam: 1,
    getNextPageParam: (_, pages) => pages.length + 1,
    read: (api, page: number) => api.getAssetsByUser({ page, limit: 1 }),
  }))

test('a failed next page waits for the user', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  startSignedInApp()
  const calls = mockApi('getAssetsByUser')
  const { fetchNextPage, isFetchNextPageError } = use(useFiles)
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  await calls[0]!.resolve({})
  void fetchNextPage()
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  await calls[1]!.reject(new ClientError('http', 'no', { status: 503 }))
  vi.advanceTimersByTime(20_000)
  await soon()
  expect(calls).toHaveLength(2)
  expect(isFetchNextPageError.value).toBe(true)
})

test('a next page arrives although a refetch replaces its request', async () => {
  const { queryClient } = startSignedInApp()
  const calls = mockApi('getAssetsByUser')
  const { data, fetchNextPage } = use(useFiles)
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  await calls[0]!.resolve({})
  void fetchNextPage()
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  void queryClient.invalidateQueries({ queryKey: ['files'] })
  for (const place of [2, 3]) {
    await vi.waitFor(() => expect(calls).toHaveLength(place + 1))
    await calls[place]!.resolve({})
  }
  await vi.waitFor(() => expect(data.value?.pages).toHaveLength(2))
})

test('a form that reads its record again sees a change that is still being saved', async () => {
  startSignedInApp()
  const calls = mockApi('getCurrentUserProfile', 'updateCurrentUser')
  const { data, readNow } = use(() => useCurrentUserProfileQuery())
  const { mutate } = use(() => useUpdateCurrentUserMutation())
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  await calls[0]!.resolve({ name: 'Sara' })
  mutate({ name: 'Nava' })
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  const record = readNow()
  await calls[2]!.resolve({ name: 'Sara' })
  expect((await record).name).toBe('Nava')
  expect(data.value?.name).toBe('Nava')
})
