// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { readCampaign, rememberCampaign } from './campaign'

test('a campaign is cleaned, replaced as a whole, and outlasts visits without one', () => {
  rememberCampaign({ UTM_Source: ' ads ', utm_medium: '', utm_campaign: [null, ' ', 'a', 'b'], other: 'x' })
  expect(readCampaign()).toEqual({ utm_source: 'ads', utm_campaign: 'a' })
  rememberCampaign({ utm_medium: 'mail' })
  rememberCampaign({ utm_source: null })
  expect(readCampaign()).toEqual({ utm_medium: 'mail' })
})

test.each(['{', 'null', '"text"', '["utm_source"]', '{"via":"forged","utm_source":{"a":1}}'])(
  'a stored %s is no campaign',
  (stored) => {
    localStorage.setItem('ombrix:utm-query-params', stored)
    expect(readCampaign()).toEqual({})
  },
)
