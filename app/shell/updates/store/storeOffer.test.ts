import { expect, test } from 'vitest'
import { mapStoreUpdateInfo, storeCountry } from './storeOffer'

test.each([
  ['ios', { availableVersionName: ' 1.10.0', currentVersionName: '1.9.3' }, '1.10.0'],
  ['ios', { availableVersionName: '1.9.3', currentVersionName: '1.9.3' }, undefined],
  ['ios', { availableVersionName: ' ' }, undefined],
  ['android', { availableVersionCode: '105', currentVersionCode: '104' }, '105'],
  ['android', { availableVersionCode: '104', currentVersionCode: '104' }, undefined],
  ['android', { availableVersionCode: '105' }, '105'],
  ['android', { availableVersionCode: '105', isAvailable: false }, undefined],
  ['android', {}, undefined],
] as const)('%s with %j offers %s', (platform, info, build) => {
  expect(mapStoreUpdateInfo({ isAvailable: true, ...info }, platform)?.build).toBe(build)
})

test('the store’s country follows the device’s language', () => {
  expect(['fa', '', 'es-419', '!'].map(storeCountry)).toEqual(['IR', 'US', undefined, undefined])
})
