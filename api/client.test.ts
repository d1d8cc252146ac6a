import { expect, onTestFinished, test, vi } from 'vitest'
import { createOmbrixClient } from './client'

function start(send: typeof fetch, knowsRepeats = true) {
  vi.stubGlobal('fetch', send)
  onTestFinished(() => void vi.unstubAllGlobals())
  return createOmbrixClient({
    baseUrl: 'https://api.example.com',
    withCredentials: true,
    knowsRepeats,
    getHeaders: () => ({}),
    getAccessToken: async () => 'token',
    onUnauthorized: (error) => Promise.reject(error),
  })
}

test.each([true, false])('calls carry a key if the API knows repeated ones: %s', async (knowsRepeats) => {
  const send = vi.fn<typeof fetch>(async () => new Response(null, { status: 204 }))
  await start(send, knowsRepeats).deleteBrain('a')
  expect('idempotency-key' in send.mock.calls[0]![1]!.headers!).toBe(knowsRepeats)
})

test('a change may have worked if it was sent before the connection was lost', async () => {
  const browser = { onLine: true }
  vi.stubGlobal('navigator', browser)
  const client = start(async () => {
    browser.onLine = false
    throw new TypeError('Failed to fetch')
  })
  const folder = { workspaceId: 'a', name: 'b', iconName: 'c', iconColor: 'd' }
  await expect(client.createFolder(folder)).rejects.toThrow('no-response')
  await expect(client.createFolder(folder)).rejects.toThrow(/^network$/)
})
