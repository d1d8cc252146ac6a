import { expect, onTestFinished, test, vi } from 'vitest'
import { createOmbrixClient } from './client'

test.each([true, false])('calls carry a key if the API knows repeated ones: %s', async (knowsRepeats) => {
  const send = vi.fn<typeof fetch>(async () => new Response(null, { status: 204 }))
  vi.stubGlobal('fetch', send)
  onTestFinished(() => void vi.unstubAllGlobals())
  const client = createOmbrixClient({
    baseUrl: 'https://api.example.com',
    withCredentials: true,
    knowsRepeats,
    getHeaders: () => ({}),
    getAccessToken: async () => 'token',
    onUnauthorized: (error) => Promise.reject(error),
  })
  await client.deleteBrain('a')
  expect('idempotency-key' in send.mock.calls[0]![1]!.headers!).toBe(knowsRepeats)
})
