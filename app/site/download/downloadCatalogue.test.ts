import { expect, test } from 'vitest'
import { defaultDesktopBuild, normalizeDownloadPlatform } from './downloadCatalogue'

test.each([
  ['WIN', 'windows', 'windows'],
  ['darwin', 'macos', 'mac-arm64'],
  [['linux', 'windows'], 'linux', 'linux-appimage'],
  ['android', undefined, 'windows'],
  ['constructor', undefined, 'windows'],
  [[null, 'mac'], undefined, 'windows'],
])('?platform=%j means %s and features %s', (query, platform, build) => {
  expect(normalizeDownloadPlatform(query)).toBe(platform)
  expect(defaultDesktopBuild(normalizeDownloadPlatform(query)).id).toBe(build)
})
