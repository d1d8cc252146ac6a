// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'

/**
 * Its length is the default size in the manifest, and 'app' is its beginning, so that text can
 * play a partial download.
 */
const PACKAGE = 'app.zorvan zorvan\nand the rest'
/**
 * Must equal what `apkCachePath` gives for version 9.0 and code 900, or the updater wouldn't find
 * the file a test puts there.
 */
const PATH = 'updates/Zorvan-9.0-900.apk'

vi.mock('@/foundation/navigation/useIsInsideApp', () => ({ useIsInsideApp: () => ref(true) }))
vi.mock('@/session/state/useAuthState', () => ({ useAuthState: () => ({ isAuthenticated: ref(true) }) }))
vi.mock('@/foundation/runtime/runtimeConfig', () => ({
  runtimeConfig: () => ({ ANDROID_UPDATE_MANIFEST_URL: 'https://updates.example/latest.json' }),
}))

beforeEach(() => {
  vi.useFakeTimers()
  // The updater is global state that lives as long as its module. Fresh modules give each test its
  // own, which is why `startUpdater` imports them dynamically.
  vi.resetModules()
  localStorage.clear()
  sessionStorage.clear()
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * The globals and the phone double must be in place before the updater is created, since it reads
 * `phoneShell()` at that moment.
 */
async function startUpdater(fields: object = { size: PACKAGE.length }) {
  const manifest = JSON.stringify({ versionCode: 900, versionName: '9.0', url: 'app.apk', ...fields })
  vi.stubGlobal('fetch', async (url: string) => new Response(url.includes('.json') ? manifest : PACKAGE))
  vi.stubGlobal('confirm', () => true)
  window.shellCalls = []
  ;(await import('@/foundation/doubles/phoneDouble')).installPhoneDouble('android')
  const announcements = (await import('@/foundation/overlays/announcements')).useAnnouncements()
  announcements.reset()
  const updater = (await import('./useDirectAndroidUpdate')).useDirectAndroidUpdate()
  // `start` registers a watcher and a dispose hook, which need an active scope outside a
  // component.
  effectScope().run(updater.start)
  return { ...updater, announcements, phone: window.ombrixPhone! }
}

const countOf = (name: string) => window.shellCalls?.filter(([called]) => called === name).length

async function offered(fields?: object) {
  const updater = await startUpdater(fields)
  // Exactly the warm-up, after which the first check runs.
  await vi.advanceTimersByTimeAsync(12_000)
  await vi.waitFor(() => expect(updater.isOpen.value).toBe(true))
  async function installUntil(phase: string) {
    // Not awaited, so a test can stop at a phase in the middle of the attempt.
    void updater.install()
    await vi.waitFor(() => expect(updater.phase.value).toBe(phase), { timeout: 10_000, interval: 20 })
  }
  return { ...updater, installUntil }
}

test('a warm-up timer that fires a moment early is armed again', async () => {
  const { isOpen } = await startUpdater()
  // The clock goes back 3 ms while the timer keeps its length. It fires with 11,997 ms on the
  // clock, and the remaining 3 ms are armed again.
  vi.setSystemTime(Date.now() - 3)
  await vi.advanceTimersByTimeAsync(12_000)
  expect(countOf('http.get')).toBe(0)
  await vi.advanceTimersByTimeAsync(3)
  await vi.waitFor(() => expect(isOpen.value).toBe(true))
})

test('the offer waits for what’s new, and comes once per load', async () => {
  const { isOpen, announcements, skip } = await startUpdater()
  announcements.request('whats-new')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(countOf('http.get')).toBe(0)
  // Nothing but this withdrawal opens the gates, so the check that follows comes from the watcher
  // on them.
  announcements.withdraw('whats-new')
  await vi.waitFor(() => expect(isOpen.value).toBe(true))

  skip()
  // With the ledger gone no cooldown applies, so only the memory of having asked in this load
  // keeps the banner closed.
  localStorage.clear()
  window.resumeApp?.()
  await vi.advanceTimersByTimeAsync(1000)
  expect(isOpen.value).toBe(false)
})

test('a permission screen that nobody returns from is given up after five minutes', async () => {
  const { phone, phase, installUntil } = await offered()
  // Resolves without leaving the app, so no resume comes and the timer has to end the wait.
  phone.installer.openSettings = async () => {}
  await installUntil('permission')
  await vi.advanceTimersByTimeAsync(300_000)
  expect([phase.value, countOf('installer.install')]).toEqual(['ready', 0])
})

// The last two columns are the text already in the cache and the number of downloads expected. In
// the third row the manifest has neither size nor digest, so the file is fetched anew.
test.each([
  ['its size proves it whole', { size: PACKAGE.length }, PACKAGE, 0],
  ['it is too short', { size: PACKAGE.length }, 'app', 1],
  ['nothing proves it whole', {}, 'app', 1],
])('a file from an earlier attempt, when %s', async (_, fields, cached, downloads) => {
  const { phone, installUntil, install } = await offered(fields)
  await phone.cache.write(PATH, btoa(cached))
  // `installUntil` calls install again while this one is busy. The single installer call expected
  // below shows that the second is ignored.
  void install()
  await installUntil('ready')
  expect([countOf('transfer.download'), countOf('installer.install')]).toEqual([downloads, 1])
})

test('a refused transfer falls back to native HTTP', async () => {
  const { installUntil } = await offered()
  sessionStorage.setItem('play-fail', 'transfer.download')
  await installUntil('ready')
  // The one cache write is the fallback storing the body it fetched.
  expect([countOf('cache.write'), countOf('installer.install')]).toEqual([1, 1])
})
