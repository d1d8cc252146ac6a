import { expect, test } from 'vitest'
import { runtimeRecordOf } from './runtimeSettings.ts'
import { policyOf, scriptHashes } from './vite-content-policy.ts'

const scriptSources = (scripts: object) => {
  const { public: settings } = runtimeRecordOf({ ZORVAN_SCRIPTS: JSON.stringify(scripts) })
  const hashes = scriptHashes('<script>start()</script><script type="module" src="/main.js"></script>')
  return policyOf(settings, hashes).match(/script-src ([^;]*)/)?.[1]
}

test('scripts run if the page or a configured service brings them', () => {
  expect(scriptSources({})).toMatch(/^'self' 'sha256-[\w+/=]{44}' \S+recaptcha\/ \S+recaptcha\/$/)
  expect(scriptSources({ posthog: { apiKey: 'key', apiHost: 'https://events.example/ph' } })).toMatch(
    /https:\/\/events\.example$/,
  )
  // Browsers ignore 'unsafe-inline' beside a hash.
  expect(scriptSources({ gtm: { id: 'id' }, meta: { id: 'id' } })).toBe("'self' 'unsafe-inline' https:")
})
