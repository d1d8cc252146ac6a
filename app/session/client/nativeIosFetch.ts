import { phoneShell } from '@/foundation/platform/phoneShell'

/** The body is already decoded, and the phone shell handles cookies. */
const STRIPPED_RESPONSE_HEADERS = [
  'content-encoding',
  'content-length',
  'set-cookie',
  'set-cookie2',
  'transfer-encoding',
]

/** The iOS web view drops cross-origin cookies, so the native shell sends the request. */
export const nativeIosFetch = async (input: RequestInfo | URL, init?: RequestInit): Promise<Response> => {
  const shell = phoneShell()
  if (shell?.platform !== 'ios') return fetch(input, init)

  const request = new Request(input, init)
  const { method, url, signal } = request
  const stopIfAborted = () => {
    if (signal.aborted) throw signal.reason ?? new DOMException('The operation was aborted.', 'AbortError')
  }
  stopIfAborted()
  const body = method === 'GET' || method === 'HEAD' ? undefined : await request.text()
  stopIfAborted()
  const response = await shell.http.request({
    url,
    method,
    headers: Object.fromEntries(request.headers),
    body,
  })
  stopIfAborted()

  const headers = Object.entries(response.headers).filter(
    ([name]) => !STRIPPED_RESPONSE_HEADERS.includes(name.toLowerCase()),
  )
  const isEmpty = method === 'HEAD' || response.status === 204 || response.status === 205
  return new Response(isEmpty ? null : response.body, { status: response.status, headers })
}
