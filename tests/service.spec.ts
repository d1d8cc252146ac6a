import { samplePerson, signInQuietly } from './localService'
import { serviceUrl } from './people'
import { expect, test } from './test'

test('a web page may use the service with its cookie, from the address of the application only', async ({
  page,
  pageErrors,
}) => {
  await signInQuietly(page, samplePerson('mina'))
  await page.goto('/en/auth/sign-in')
  await expect(page).toHaveURL(/\/chat/)
  const status = () =>
    page.evaluate(
      (url) =>
        fetch(url, { credentials: 'include' }).then(
          (answer) => answer.status,
          () => 'refused',
        ),
      serviceUrl('/auth/token'),
    )
  expect(await status()).toBe(200)
  await page.goto(serviceUrl('/outbox').replace('127.0.0.1', 'localhost'))
  expect(await status()).toBe('refused')
  expect(pageErrors.pop()).toContain('blocked by CORS policy')
})
