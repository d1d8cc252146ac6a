import { expect, test } from 'vitest'
import type { AnalyticsEvent } from './analyticsVendors'
import { createAnalyticsEventFilter } from './eventFilter'

const filter = createAnalyticsEventFilter({ brand: 'zorvan' })
const unhandled = { handled: false, synthetic: false }
const fetchFailure = { value: ' FAILED to fetch', mechanism: unhandled }
const resizeLoop = { value: 'ResizeObserver loop completed' }
const exceptionOf = (list: unknown[], more = {}): AnalyticsEvent => ({
  event: '$exception',
  properties: { $exception_list: list, ...more },
})

test('the brand wins over an event’s own property', () => {
  expect(filter({ event: 'tour', properties: { brand: 'other', step: 2 } })?.properties).toEqual({
    brand: 'zorvan',
    step: 2,
  })
  expect(filter(null)).toBeNull()
})

test('only an exception made of resize loops alone is dropped', () => {
  expect(filter(exceptionOf([resizeLoop, resizeLoop]))).toBeNull()
  expect(filter(exceptionOf([resizeLoop, { value: 'other' }, null]))).not.toBeNull()
  expect(filter(exceptionOf([]))).not.toBeNull()
})

test.each([
  [exceptionOf([fetchFailure, { value: 'Load failed', mechanism: unhandled }]), 'unhandled-fetch-failure'],
  [exceptionOf([fetchFailure], { $exception_fingerprint: 'own' }), 'own'],
  [exceptionOf([fetchFailure, { value: 'other', mechanism: unhandled }]), undefined],
  [exceptionOf([{ ...fetchFailure, mechanism: { handled: true, synthetic: false } }]), undefined],
  [exceptionOf([{ ...fetchFailure, stacktrace: { frames: [{}] } }]), undefined],
])('fetch failures without a stack are grouped: case %#', (event, fingerprint) => {
  expect(filter(event)?.properties.$exception_fingerprint).toBe(fingerprint)
})

test.each([
  '/auth/reset-password?token=SECRET',
  '/auth/verify-email?email=SECRET%40example.com&returnTo=/chat',
  '/auth/sign-in?client_id=app&state=SECRET&code_challenge=SECRET',
  '/callback#token=SECRET',
  '/shared/chat/SECRET?x=1',
  '/auth/sign-in?returnTo=/invitation?id=SECRET',
  '/auth/sign-in?returnTo=/auth/handoff?client_id=app%26state=SECRET',
  `/auth/sign-in?returnTo=${encodeURIComponent('/shared/chat/SECRET')}`,
  `/auth/sign-up?returnTo=${encodeURIComponent(`/x?returnTo=${encodeURIComponent('/invitation?id=SECRET')}`)}`,
])('no part of an event gives away %s', (path) => {
  const url = `https://zorvan.example${path}`
  const sent = filter({
    event: '$pageview',
    properties: { $current_url: url, title: 'SECRET', $heatmap_data: { [url]: [{ href: url }] } },
    $set_once: { $initial_current_url: url },
  })
  expect(JSON.stringify(sent)).not.toContain('SECRET')
})

test('the rest of an event stays as it is', () => {
  const event = {
    event: '$pageview',
    timestamp: new Date(0),
    properties: { token: 'project-key', brand: 'zorvan', $current_url: '/chat/1?utm_id=7&client_id=app' },
  }
  expect(filter(event)).toEqual(event)
})
