// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { RecaptchaApi } from './loadRecaptcha'
import { RecaptchaManager } from './recaptchaManager'

type Options = Parameters<RecaptchaApi['render']>[1]

let answerWith: Options
const api = {
  render: vi.fn((_: HTMLElement, options: Options) => {
    answerWith = options
    return 0
  }),
  reset: vi.fn(),
  execute: vi.fn(),
  getResponse: vi.fn(() => ''),
}
const started = (times = 1) => vi.waitFor(() => expect(api.execute).toHaveBeenCalledTimes(times))
const scriptLoaded = () => {
  window.grecaptcha = api
  window.__ombrixRecaptchaOnLoad?.()
}

declare const happyDOM: { settings: { handleDisabledFileLoadingAsSuccess: boolean } }

beforeEach(() => {
  happyDOM.settings.handleDisabledFileLoadingAsSuccess = true
  window.grecaptcha = api
  vi.clearAllMocks()
})
afterEach(() => vi.useRealTimers())

test('a second run while the script still loads replaces the first', async () => {
  delete window.grecaptcha
  const manager = new RecaptchaManager('key')
  const first = manager.execute('sign-in')
  const second = manager.execute('sign-up')
  await expect(first).rejects.toMatchObject({ reason: 'superseded' })
  scriptLoaded()
  await started()
  answerWith.callback('token')
  expect(await second).toBe('token')
  expect(manager.status.value).toEqual({ state: 'verified', action: 'sign-up' })
})

test('a run cancelled while the script still loads never starts', async () => {
  delete window.grecaptcha
  const manager = new RecaptchaManager('key')
  const run = manager.execute('sign-in')
  manager.cancel('unmounted')
  await expect(run).rejects.toMatchObject({ reason: 'unmounted' })
  scriptLoaded()
  await new Promise((resolve) => setTimeout(resolve))
  expect(api.execute).not.toHaveBeenCalled()
})

test('closing the puzzle cancels, unless the answer is on its way', async () => {
  const manager = new RecaptchaManager('key')
  const run = manager.execute('sign-in')
  await started()
  vi.useFakeTimers()
  window.dispatchEvent(new Event('focus'))
  vi.advanceTimersByTime(1000)
  expect(manager.status.value.state).toBe('executing')

  window.dispatchEvent(new Event('blur'))
  window.dispatchEvent(new Event('focus'))
  api.getResponse.mockReturnValueOnce('answer')
  vi.advanceTimersByTime(400)
  expect(manager.status.value.state).toBe('executing')

  window.dispatchEvent(new Event('focus'))
  vi.advanceTimersByTime(400)
  await expect(run).rejects.toMatchObject({ reason: 'dismissed' })
})

test('each failure has its own code', async () => {
  await expect(new RecaptchaManager('').execute('sign-in')).rejects.toMatchObject({
    code: 'CAPTCHA_CONFIGURATION_ERROR',
  })
  const manager = new RecaptchaManager('key')
  const fail = async (code: string, act: () => void) => {
    api.execute.mockClear()
    const run = manager.execute('sign-in')
    const outcome = expect(run).rejects.toMatchObject({ code })
    await started()
    act()
    await outcome
  }
  await fail('CAPTCHA_EXPIRED', () => answerWith['expired-callback']())
  await fail('CAPTCHA_NETWORK_ERROR', () => answerWith['error-callback']())
  api.execute.mockImplementationOnce(() => {
    throw new Error('refused')
  })
  await fail('CAPTCHA_LOAD_ERROR', () => {})
  expect(() => manager.reset()).not.toThrow()
  expect(manager.status.value).toEqual({ state: 'idle' })
})
