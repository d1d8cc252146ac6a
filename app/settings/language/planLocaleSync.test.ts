// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { planLocaleSync } from './planLocaleSync'

it.each([
  ['fills an empty profile', '', null, { save: { code: 'es', reason: 'missing' } }],
  ['adopts the profile over the cookie', 'fa-IR', 'en', { adopt: 'fa' }],
  ['adopts the profile on a new device', 'JA', null, { adopt: 'ja' }],
  ['leaves a language of the moment alone', 'en-US', 'en', {}],
  [
    'replaces a language that is not offered',
    'de-DE',
    'en',
    { adopt: 'fa', save: { code: 'fa', reason: 'unsupported' } },
  ],
])('%s', (_, profile, cookie, plan) => {
  expect(planLocaleSync({ profile, cookie, current: 'es' })).toEqual(plan)
})
