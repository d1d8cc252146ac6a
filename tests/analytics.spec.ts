import { gunzipSync } from 'node:zlib'
import type { RuntimeConfig } from '../app/foundation/runtime/runtimeConfig'
import { callsOf } from './doubles'
import { signedInPerson } from './localService'
import { newPerson, signOut, signUp } from './people'
import { expect, type Page, test } from './test'

const commandsOf = async (page: Page, tag: string, name: string) =>
  (await callsOf(page, tag)).filter((command) => JSON.stringify(command).includes(name))

test('a sign-up from a campaign is reported once on each channel, and forgotten at sign-out', async ({
  page,
}) => {
  const { email } = await signUp(page, newPerson(), '?analytics=on&utm_source=ads')
  await page.getByRole('link', { name: 'Get started' }).click()
  await expect(page).toHaveURL(/\/chat$/)

  const params = { via: 'email', utm_source: 'ads' }
  await expect
    .poll(() => commandsOf(page, 'meta', 'CompleteRegistration'))
    .toEqual([['track', 'CompleteRegistration', params, { eventID: expect.stringMatching(/^reg_./) }]])
  expect(await commandsOf(page, 'gtm', 'ombrix_register')).toEqual([
    [{ ...params, brand: 'zorvan', event: 'ombrix_register' }],
  ])
  expect(await commandsOf(page, 'googleAnalytics', 'ombrix_register')).toEqual([
    ['event', 'ombrix_register', { ...params, brand: 'zorvan' }],
  ])

  await signOut(page)
  // The same person is identified again once their language has been saved.
  const identities = await callsOf(page, 'analytics.identify')
  expect(new Set(identities.map(([uid]) => uid)).size).toBe(1)
  expect(identities[0]).toMatchObject([expect.any(String), { email }, { utm_source: 'ads' }])
  expect(await callsOf(page, 'analytics.reset')).toHaveLength(1)
})

test('services that throw or are blocked don’t get in the way of a sign-up', async ({ page }) => {
  await signUp(page, newPerson(), '?analytics=on&fail=analytics.identify,gtm,meta.load')
  await page.getByRole('link', { name: 'Get started' }).click()
  await expect.poll(() => commandsOf(page, 'googleAnalytics', 'ombrix_register')).toHaveLength(1)
})

test('nothing loads on the reset page', async ({ page }) => {
  await page.goto('/en/auth/reset-password?token=secret&analytics=on&debug=on')
  await expect(page.getByRole('button', { name: /UPDATE DEBUG/ })).toBeVisible()
  await page.waitForLoadState('networkidle')
  expect(await page.evaluate(() => window.shellCalls)).toBeUndefined()
})

test('without ids nothing leaves the machine', async ({ page }) => {
  const hosts = new Set<string>()
  page.on('request', (request) => hosts.add(new URL(request.url()).hostname))
  await signUp(page, newPerson(), '?utm_source=ads')
  expect([...hosts].filter((host) => host && host !== '127.0.0.1')).toEqual([])
})

test.describe('the real library', () => {
  test.use({
    // It keeps quiet in a browser that it takes for a robot.
    userAgent: 'Mozilla/5.0 (X11; Linux x86_64) Chrome/140.0.0.0 Safari/537.36',
    // A build allows the library's host only if its settings name it.
    bypassCSP: true,
  })

  test('sends no secret, and lets go of a person whose session has ended', async ({ page }) => {
    const sent: string[] = []
    await page.route('https://analytics.test/**', (route) => {
      const body = route.request().postDataBuffer() ?? Buffer.alloc(0)
      const isPacked = body[0] === 0x1f
      sent.push(`${route.request().url()} ${isPacked ? gunzipSync(body) : body}`)
      return route.fulfill({ json: {}, headers: { 'access-control-allow-origin': '*' } })
    })
    await page.addInitScript(() => {
      Object.defineProperties(navigator, { webdriver: { value: false }, userAgentData: { value: undefined } })
      Object.defineProperty(globalThis, '__RUNTIME__', {
        configurable: true,
        set(value: RuntimeConfig) {
          value.public.scripts = { posthog: { apiKey: 'project-key', apiHost: 'https://analytics.test' } }
          Object.defineProperty(globalThis, '__RUNTIME__', { value })
        },
      })
    })
    const { uid } = await signedInPerson(page)
    await page.goto('/en/shared/chat/SECRET')
    await expect.poll(() => sent.find((text) => text.includes('$identify'))).toContain(uid)

    await page.context().clearCookies({ name: /zorvan/ })
    await page.goto('/en/auth/sign-in?returnTo=/invitation?id=SECRET')
    const isSecondVisit = (text: string) => text.includes('$pageview') && text.includes('id=redacted')
    await expect.poll(() => sent.some(isSecondVisit)).toBe(true)
    expect(sent.find(isSecondVisit)).not.toContain(uid)
    expect(sent.join()).not.toContain('SECRET')
  })
})
