import { onBeforeUnmount } from 'vue'
import { useService } from '@/foundation/runtime/services'
import type { CaptchaAction } from '../bot-check/recaptchaManager'
import { authRequest } from './authRequest'

type Send<T> = (options: { headers: Record<string, string>; signal: AbortSignal }) => Promise<{
  data: T | null
  error: unknown
}>

/** Sends requests with a captcha token. They are aborted when the page is left. */
export function useBotCheckedRequest(action: CaptchaAction) {
  const recaptcha = useService('$recaptcha')
  const left = new AbortController()
  let checking = false

  onBeforeUnmount(() => {
    if (checking) recaptcha.cancel('unmounted')
    left.abort()
  })

  async function request<T>(send: Send<T>): Promise<T | null> {
    checking = true
    const token = await recaptcha.execute(action).finally(() => {
      checking = false
    })
    try {
      return await authRequest(
        (signal) => send({ headers: { 'x-captcha-response': token }, signal }),
        left.signal,
      )
    } finally {
      // Only if no newer check is running.
      if (recaptcha.status.value.state === 'verified') recaptcha.reset()
    }
  }

  return { request, captchaStatus: recaptcha.status, cancelCaptcha: () => recaptcha.cancel('explicit') }
}
