import { shallowRef } from 'vue'
import type { CaptchaCancelReason, CaptchaError } from './captchaErrors'
import {
  CaptchaCancelledError,
  CaptchaConfigurationError,
  CaptchaExpiredError,
  CaptchaLoadError,
  CaptchaNetworkError,
} from './captchaErrors'
import { loadRecaptcha, type RecaptchaApi } from './loadRecaptcha'

const RECAPTCHA_CHALLENGE_TIMEOUT_MS = 120_000
const RECAPTCHA_DISMISS_CHECK_MS = 400
const CONTAINER_ID = 'ombrix-recaptcha-v2-invisible'
const STYLE_ID = 'ombrix-recaptcha-badge-hidden'

export type CaptchaAction = 'sign-up' | 'sign-in' | 'password-reset'

export type CaptchaStatus =
  | { state: 'idle' }
  | { state: 'loading' | 'executing' | 'verified'; action: CaptchaAction }
  | { state: 'cancelled'; action: CaptchaAction; reason: CaptchaCancelReason }
  | { state: 'error'; action: CaptchaAction; error: Error }

interface Run {
  action: CaptchaAction
  resolve: (token: string) => void
  reject: (error: CaptchaError) => void
  sawWindowBlur: boolean
}

/** Runs one invisible challenge at a time. A newer run cancels the older one. */
export class RecaptchaManager {
  readonly status = shallowRef<CaptchaStatus>({ state: 'idle' })
  private api?: RecaptchaApi
  private widgetId?: number
  private active?: Run
  private challengeTimeout?: ReturnType<typeof setTimeout>
  private dismissalTimer?: ReturnType<typeof setTimeout>

  constructor(
    private readonly siteKey: string,
    private readonly window: Window = globalThis.window,
  ) {}

  execute(action: CaptchaAction): Promise<string> {
    if (!this.siteKey) {
      const error = new CaptchaConfigurationError()
      this.status.value = { state: 'error', action, error }
      return Promise.reject(error)
    }
    this.cancel('superseded')
    return new Promise((resolve, reject) => {
      // Registered first, so that it can be cancelled while the script loads.
      const run: Run = { action, resolve, reject, sawWindowBlur: false }
      this.active = run
      this.status.value = { state: 'loading', action }
      void this.start(run)
    })
  }

  cancel(reason: CaptchaCancelReason = 'explicit') {
    if (!this.active) return
    this.status.value = { state: 'cancelled', action: this.active.action, reason }
    this.rejectActive(new CaptchaCancelledError(reason))
  }

  reset() {
    this.cancel()
    this.resetWidget()
    this.status.value = { state: 'idle' }
  }

  private async start(run: Run) {
    try {
      this.api = await loadRecaptcha(this.window)
      if (this.active !== run) return
      this.widgetId ??= this.render(this.api)
      this.api.reset(this.widgetId)
    } catch (error) {
      if (this.active === run)
        this.fail(error instanceof Error ? error : new CaptchaLoadError(undefined, error))
      return
    }
    this.status.value = { state: 'executing', action: run.action }
    this.window.addEventListener('blur', this.handleWindowBlur)
    this.window.addEventListener('focus', this.handleWindowFocus)
    this.challengeTimeout = setTimeout(() => this.cancel('timeout'), RECAPTCHA_CHALLENGE_TIMEOUT_MS)
    try {
      this.api.execute(this.widgetId)
    } catch (error) {
      this.fail(new CaptchaLoadError('Google reCAPTCHA could not start.', error))
    }
  }

  private render(api: RecaptchaApi) {
    const { document } = this.window
    if (!document.getElementById(STYLE_ID)) {
      const style = document.createElement('style')
      style.id = STYLE_ID
      style.textContent = HIDDEN_STYLES
      document.head.append(style)
    }
    let container = document.getElementById(CONTAINER_ID)
    if (!container) {
      container = document.createElement('div')
      container.id = CONTAINER_ID
      document.body.append(container)
    }
    return api.render(container, {
      sitekey: this.siteKey,
      size: 'invisible',
      badge: 'bottomright',
      isolated: true,
      callback: (token) => this.succeed(token),
      'expired-callback': () => this.fail(new CaptchaExpiredError()),
      'error-callback': () => this.fail(new CaptchaNetworkError()),
    })
  }

  private succeed(token: string) {
    const run = this.active
    if (!run) return
    this.cleanupActive()
    this.status.value = { state: 'verified', action: run.action }
    run.resolve(token)
  }

  private fail(error: Error) {
    if (!this.active) return
    this.status.value = { state: 'error', action: this.active.action, error }
    this.rejectActive(error as CaptchaError)
  }

  private rejectActive(error: CaptchaError) {
    const run = this.active
    this.cleanupActive()
    run?.reject(error)
    this.resetWidget()
  }

  private cleanupActive() {
    this.active = undefined
    clearTimeout(this.challengeTimeout)
    clearTimeout(this.dismissalTimer)
    this.window.removeEventListener('blur', this.handleWindowBlur)
    this.window.removeEventListener('focus', this.handleWindowFocus)
  }

  private resetWidget() {
    if (this.widgetId !== undefined) this.api?.reset(this.widgetId)
  }

  // If focus enters the challenge's frame and returns without a result, the user has closed it.
  private readonly handleWindowBlur = () => {
    if (this.active) this.active.sawWindowBlur = true
  }

  private readonly handleWindowFocus = () => {
    const run = this.active
    if (!run?.sawWindowBlur) return
    clearTimeout(this.dismissalTimer)
    this.dismissalTimer = setTimeout(() => {
      if (this.active === run && !this.api?.getResponse(this.widgetId)) this.cancel('dismissed')
    }, RECAPTCHA_DISMISS_CHECK_MS)
  }
}

const HIDDEN_STYLES = `
#${CONTAINER_ID} { position: fixed !important; right: 0 !important; bottom: 0 !important; width: 0 !important; height: 0 !important; margin: 0 !important; padding: 0 !important; border: 0 !important; overflow: hidden !important; visibility: hidden !important; pointer-events: none !important; }
#${CONTAINER_ID} :is(iframe, div) { width: 0 !important; height: 0 !important; border: 0 !important; visibility: hidden !important; }
.grecaptcha-badge { display: none !important; }`
