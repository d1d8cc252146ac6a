import { expect, it, vi } from 'vitest'
import { followReleases } from './followReleases'

it.each([
  ['offers', 'the script of another release', 'text/javascript', 1],
  ["doesn't offer", 'a page that tells of maintenance', 'text/html', 0],
])('%s %s as an update, and lets the new worker wait', async (_does, _what, type, offers) => {
  vi.stubGlobal('addEventListener', vi.fn())
  vi.stubGlobal('fetch', async () => new Response('…', { headers: { 'content-type': type } }))
  const onNewRelease = vi.fn()
  const waiting = { state: 'installed', addEventListener: vi.fn(), postMessage: vi.fn() }
  const registration = Object.assign(new EventTarget(), { active: {}, waiting, installing: null })
  await followReleases(registration as unknown as ServiceWorkerRegistration, onNewRelease)
  expect(onNewRelease).toHaveBeenCalledTimes(offers)
  expect(waiting.postMessage).not.toHaveBeenCalled()
})
