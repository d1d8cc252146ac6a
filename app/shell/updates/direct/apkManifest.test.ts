import { expect, test } from 'vitest'
import { apkCachePath } from './apkCache'
import { androidReleaseOf, isManifestOfferable, offerOf, parseApkManifest } from './apkManifest'

const ADDRESS = 'https://updates.example/android/latest.json'
const valid = { versionCode: ' 37 ', versionName: '2.0', url: 'builds/app.apk' }
const parse = (fields: object) => parseApkManifest({ ...valid, ...fields }, ADDRESS)!

test.each([
  ['<!doctype html>', ADDRESS],
  [null, ADDRESS],
  [[valid], ADDRESS],
  [{ ...valid, versionCode: 0 }, ADDRESS],
  [{ ...valid, versionCode: true }, ADDRESS],
  [{ ...valid, versionName: ' ' }, ADDRESS],
  [{ ...valid, url: '' }, ADDRESS],
  [{ ...valid, url: '//elsewhere.example/app.apk' }, ADDRESS],
  [{ ...valid, url: 'http://updates.example/app.apk' }, ADDRESS],
  [{ ...valid, url: 'blob:https://updates.example/1' }, ADDRESS],
  [valid, 'http://updates.example/latest.json'],
  [valid, ''],
])('%j at "%s" is no manifest', (body, address) => {
  expect(parseApkManifest(body, address)).toBeNull()
})

test.each([
  [{}, { versionCode: 37, url: 'https://updates.example/android/builds/app.apk' }],
  [{ priority: 7 }, { priority: null }],
  [{ priority: '' }, { priority: null }],
  [{ priority: '4.8' }, { priority: 4 }],
  [
    { releasedAt: 'some day', size: -1, sha256: ' ' },
    { releasedAt: null, size: null, sha256: null },
  ],
])('%j is read as %j', (fields, expected) => {
  expect(parse(fields)).toMatchObject(expected)
})

test.each([
  [36, 'Linux; Android 12; Pixel', true],
  [36, 'Linux; Android 11; Pixel', false],
  [36, 'Linux', true],
  [37, 'Linux', false],
  [null, 'Linux', false],
])('build 37 for Android 12 over %s on "%s": %s', (installed, agent, isOffered) => {
  expect(isManifestOfferable(parse({ minAndroidRelease: 12 }), installed, androidReleaseOf(agent))).toBe(
    isOffered,
  )
})

test('staleness counts whole days, and none for a release in the future', () => {
  const manifest = parse({ releasedAt: '2026-03-01T00:00:00Z' })
  expect(offerOf(manifest, Date.parse('2026-04-15T23:00:00Z')).stalenessDays).toBe(45)
  expect(offerOf(manifest, 0).stalenessDays).toBe(0)
})

test('a version’s name can’t lead out of the folder', () => {
  expect(apkCachePath(parse({ versionName: '../../a b\\c' }))).toBe('updates/Zorvan-.._.._a_b_c-37.apk')
})
