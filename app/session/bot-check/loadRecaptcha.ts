import { CaptchaLoadError } from './captchaErrors'

const RECAPTCHA_LOAD_TIMEOUT_MS = 15_000
const SCRIPT_ID = 'ombrix-recaptcha-v2-invisible-script'
const SCRIPT_URL = 'https://www.google.com/recaptcha/api.js?onload=__ombrixRecaptchaOnLoad&render=explicit'

export interface RecaptchaApi {
  render: (container: HTMLElement, options: RecaptchaOptions) => number
  reset: (widgetId?: number) => void
  execute: (widgetId?: number) => void
  getResponse: (widgetId?: number) => string
}

interface RecaptchaOptions {
  sitekey: string
  size: 'invisible'
  badge: 'bottomright'
  isolated: boolean
  callback: (token: string) => void
  'expired-callback': () => void
  'error-callback': () => void
}

declare global {
  interface Window {
    grecaptcha?: RecaptchaApi
    __ombrixRecaptchaOnLoad?: () => void
  }
}

let loading: Promise<RecaptchaApi> | undefined

/** All callers share one load. After a failure the next call tries again. */
export function loadRecaptcha(window: Window): Promise<RecaptchaApi> {
  if (window.grecaptcha?.render) return Promise.resolve(window.grecaptcha)
  loading ??= load(window).finally(() => {
    loading = undefined
  })
  return loading
}

function load(window: Window) {
  return new Promise<RecaptchaApi>((resolve, reject) => {
    const timer = setTimeout(
      () => reject(new CaptchaLoadError('Google reCAPTCHA did not load in time.')),
      RECAPTCHA_LOAD_TIMEOUT_MS,
    )
    window.__ombrixRecaptchaOnLoad = () => {
      clearTimeout(timer)
      if (window.grecaptcha) resolve(window.grecaptcha)
      else reject(new CaptchaLoadError())
    }
    const { document } = window
    let script = document.getElementById(SCRIPT_ID) as HTMLScriptElement | null
    if (!script) {
      script = document.createElement('script')
      script.id = SCRIPT_ID
      script.src = SCRIPT_URL
      script.async = true
      script.defer = true
      document.head.append(script)
    }
    script.addEventListener(
      'error',
      () => {
        clearTimeout(timer)
        // A failed script element can't be reused.
        script.remove()
        reject(new CaptchaLoadError())
      },
      { once: true },
    )
  })
}
