export type CaptchaCancelReason = 'explicit' | 'superseded' | 'timeout' | 'dismissed' | 'unmounted'

export class CaptchaError extends Error {
  override name = 'CaptchaError'

  constructor(
    readonly code: string,
    message: string,
    cause?: unknown,
  ) {
    super(message, { cause })
  }
}

export class CaptchaCancelledError extends CaptchaError {
  override name = 'CaptchaCancelledError'

  constructor(readonly reason: CaptchaCancelReason) {
    super('CAPTCHA_CANCELLED', 'The reCAPTCHA challenge was cancelled.')
  }
}

export class CaptchaConfigurationError extends CaptchaError {
  override name = 'CaptchaConfigurationError'

  constructor() {
    super('CAPTCHA_CONFIGURATION_ERROR', 'The reCAPTCHA v2 Invisible site key is not configured.')
  }
}

export class CaptchaExpiredError extends CaptchaError {
  override name = 'CaptchaExpiredError'

  constructor() {
    super('CAPTCHA_EXPIRED', 'The reCAPTCHA response expired. Please try again.')
  }
}

export class CaptchaLoadError extends CaptchaError {
  override name = 'CaptchaLoadError'

  constructor(message = 'Unable to load Google reCAPTCHA.', cause?: unknown) {
    super('CAPTCHA_LOAD_ERROR', message, cause)
  }
}

export class CaptchaNetworkError extends CaptchaError {
  override name = 'CaptchaNetworkError'

  constructor() {
    super('CAPTCHA_NETWORK_ERROR', 'Google reCAPTCHA could not continue because of a network error.')
  }
}
