import type { UserProfile } from '@api/records'
import { expect, test } from 'vitest'
import { userProfileQueryKeys } from '../query-keys/accountQueryKeys'
import { minute } from '../testing/records'
import { mockApi, soon, startSignedInApp, use } from '../testing/signedInApp'
import { useUpdateCurrentUserMutation } from './userProfile'

const profile: UserProfile = {
  uid: 'sara',
  name: 'Sara',
  email: 'sara@example.com',
  image: '',
  locale: 'fa',
  emailVerified: true,
  joinedAt: minute(0),
}

test('a new name shows at once; refused it goes, accepted it keeps the day of joining', async () => {
  const { queryClient } = startSignedInApp()
  const queryKey = userProfileQueryKeys.byUser('sara')
  queryClient.setQueryData(queryKey, profile)
  const answers = mockApi('updateCurrentUser')
  const { mutate } = use(useUpdateCurrentUserMutation)
  const shown = () => queryClient.getQueryData(queryKey)

  mutate({ name: 'Sahar' })
  await soon()
  expect(shown()).toEqual({ ...profile, name: 'Sahar' })
  await answers[0]!.reject(new Error('refused'))
  expect(shown()).toEqual(profile)

  mutate({ name: 'Sahar' })
  await soon()
  const { joinedAt: _, ...user } = profile
  await answers[1]!.resolve({ ...user, name: 'Sahar', createdAt: minute(9) })
  expect(shown()).toEqual({ ...profile, name: 'Sahar' })

  mutate({ locale: 'en' })
  mutate({ locale: 'ja' })
  await soon()
  await answers[2]!.resolve({ ...user, locale: 'en', createdAt: minute(9) })
  expect(shown()).toMatchObject({ locale: 'ja' })
})
