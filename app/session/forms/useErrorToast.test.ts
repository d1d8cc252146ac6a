// @vitest-environment happy-dom

import { beforeAll, expect, test, vi } from 'vitest'
import { setLocale } from '@/foundation/i18n/i18n'
import { CaptchaLoadError } from '../bot-check/captchaErrors'
import { toAuthControllerError } from '../requests/authErrors'
import { authErrorText } from './useErrorToast'

beforeAll(() => setLocale('en'))

test.each([
  [{ status: 422, code: 'USER_ALREADY_EXISTS_USE_ANOTHER_EMAIL' }, 'If you already have one, sign in'],
  [{ status: 403, code: 'EMAIL_NOT_VERIFIED' }, 'Verify your e-mail address first'],
  [{ status: 400, code: 'PASSWORD_COMPROMISED' }, 'a data leak'],
  [{ status: 403, code: 'NOT_INVITED', message: 'Ask for an invitation.' }, 'Ask for an invitation.'],
  [{ status: 403, statusText: 'Forbidden' }, 'requests from your network'],
  [{ status: 403, statusText: 'Forbidden', code: 403, message: 'Forbidden' }, 'requests from your network'],
  [{ status: 429, code: 'RATE_LIMITED', message: 'Rate limited.' }, 'Too many tries'],
  [{ status: 400, statusText: 'Bad Request' }, 'That didn’t work'],
])('the response %j is explained', (response, text) => {
  expect(authErrorText(toAuthControllerError(response))).toContain(text)
})

test.each([
  [true, 'google.com'],
  [false, 'No connection'],
])('a bot check that did not load is explained (online: %s)', (isOnline, text) => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline)
  expect(authErrorText(toAuthControllerError(new CaptchaLoadError()))).toContain(text)
})
