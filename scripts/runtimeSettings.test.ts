import { expect, test } from 'vitest'
import { runtimeRecordOf } from './runtimeSettings.ts'
import { pageWithRecord } from './vite-runtime-record.ts'

const REAL = {
  ZORVAN_API_ENDPOINT: 'https://api.example.com',
  ZORVAN_WEB_ENDPOINT: 'https://example.com/',
  ZORVAN_DOWNLOAD_HOST: 'https://downloads.example.com',
  ZORVAN_RECAPTCHA_SITE_KEY: 'key',
}

test('the stand-ins go into the page for the local service only', () => {
  const page = (environment: typeof process.env) =>
    JSON.stringify(pageWithRecord('/* runtime-record */', environment))
  expect(page({})).toMatch(/grecaptcha/)
  expect(page(REAL)).not.toMatch(/grecaptcha|127\.0\.0\.1|local-bot-check|zorvan\.example/)
})

test('texts, switches and records come from the environment', () => {
  const record = runtimeRecordOf({
    ...REAL,
    ZORVAN_DISTRIBUTION_CHANNEL: 'myket',
    ZORVAN_UPDATE_DEBUG: 'true',
    ZORVAN_SCRIPTS: '{"meta":{"id":"1"}}',
  })
  expect(record.public).toMatchObject({
    API_ENDPOINT: 'https://api.example.com',
    ANDROID_UPDATE_MANIFEST_URL: 'https://downloads.example.com/zorvan/apps/android/latest.json',
    BRAND_PROPERTIES: { distribution_channel: 'myket' },
    UPDATE_DEBUG: true,
    scripts: { meta: { id: '1' } },
  })
})

test.each([
  [
    { ZORVAN_API_ENDPOINT: 'https://api.example.com' },
    /ZORVAN_WEB_ENDPOINT and .* and ZORVAN_RECAPTCHA_SITE_KEY/,
  ],
  [{ ...REAL, ZORVAN_API_ENDPOINT: undefined }, /also needs ZORVAN_API_ENDPOINT$/],
  [{ ...REAL, ZORVAN_API_ENDPOINT: 'api.example.com' }, /ZORVAN_API_ENDPOINT must be an address/],
  [{ ...REAL, ZORVAN_DOWNLOAD_HOST: 'localhost:8000' }, /ZORVAN_DOWNLOAD_HOST must be an address/],
  [{ ...REAL, ZORVAN_EXTERNAL_LINKS: '{"x":"@us"}' }, /ZORVAN_EXTERNAL_LINKS\.x must be an address/],
  [{ ZORVAN_API: 'x', ZORVAN_CAPACITOR: 'true' }, /Unknown setting: ZORVAN_API, ZORVAN_CAPACITOR/],
  [
    { ...REAL, ZORVAN_EXTERNAL_LINKS: '{"suportEmail":"a@b"}' },
    /Unknown .*: ZORVAN_EXTERNAL_LINKS\.suportEmail/,
  ],
  [{ ZORVAN_SCRIPTS: '{"postHog":{}}' }, /Unknown setting: ZORVAN_SCRIPTS\.postHog/],
  [{ ZORVAN_SCRIPTS: '{"posthog":{"key":"x"}}' }, /ZORVAN_SCRIPTS\.posthog needs \{ "apiKey"/],
  [{ ZORVAN_SCRIPTS: '{"meta":"1"}' }, /ZORVAN_SCRIPTS\.meta needs \{ "id"/],
  [{ ...REAL, ZORVAN_API_ENDPOINT: 'http://api.example.com' }, /ZORVAN_API_ENDPOINT must begin with https/],
  [{ ...REAL, ZORVAN_API_ENDPOINT: 'https://example.com/' }, /ZORVAN_API_ENDPOINT needs a path/],
  [{ ...REAL, ZORVAN_WEB_ENDPOINT: 'http://chat.intranet/' }, /ZORVAN_WEB_ENDPOINT must begin with https/],
  [{ ...REAL, ZORVAN_WEB_ENDPOINT: 'https://example.com/app' }, /ZORVAN_WEB_ENDPOINT must not have a path/],
  [{ ...REAL, ZORVAN_TESTING: 'on' }, /must not have ZORVAN_TESTING/],
  [{ ZORVAN_UPDATE_DEBUG: 'yes' }, /ZORVAN_UPDATE_DEBUG must be true or false/],
  [{ ZORVAN_SCRIPTS: '{' }, /ZORVAN_SCRIPTS must be a JSON record/],
])('a missing or broken value is named: %o', (environment, message) => {
  expect(() => runtimeRecordOf(environment)).toThrow(message)
})
