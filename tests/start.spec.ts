import { signedInPerson } from './localService'
import { button, expect, type Route, test } from './test'

// Not one of the languages on offer: Persian is the default.
test.use({ locale: 'de-DE' })

test('a first visit speaks the language of the browser, until another is chosen', async ({ browser }) => {
  const context = await browser.newContext({ locale: 'es-MX' })
  const page = await context.newPage()
  await page.goto('/')
  const greeting = page.getByRole('heading', { name: 'Te damos la bienvenida' })
  await expect(greeting).toBeVisible()
  // A link in another language speaks for its own tab, until one has chosen.
  const tab = await context.newPage()
  await tab.goto('/fa/invitation')
  await expect(tab.getByRole('main')).toContainText('دعوت')
  await page.reload()
  await expect(greeting).toBeVisible()
  await page.getByRole('combobox', { name: 'Idioma' }).selectOption('日本語')
  await expect(page.getByRole('combobox', { name: '言語' })).toBeVisible()
  await page.goto('/fa/invitation')
  await expect(page.getByRole('main')).toContainText('招待')
  await page.reload()
  await expect(page.locator('html')).toHaveAttribute('lang', 'ja-JP')
  await context.close()
})

test('a page translation that begins before the app does not change its language', async ({ page }) => {
  await page.addInitScript(() => {
    // Comes before module scripts.
    document.onreadystatechange = () => {
      document.documentElement.lang = 'de'
      document.onreadystatechange = null
    }
  })
  await page.goto('/en/auth/sign-in')
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Welcome')
})

test('of two languages chosen in a row the later one stays, whichever loads first', async ({ page }) => {
  await page.goto('/fa/auth/sign-in')
  // Else its own code might be held back too.
  await expect(page.getByRole('combobox')).toBeVisible()
  const held: Route[] = []
  let isHeld = true
  await page.route(/assets\/.*\.js/, (route) => (isHeld ? void held.push(route) : route.continue()))
  await page.getByRole('combobox').selectOption('en')
  await expect.poll(() => held.length).toBeGreaterThan(0)
  isHeld = false
  await page.getByRole('combobox').selectOption('es')
  await expect(page.locator('html')).toHaveAttribute('lang', 'es-ES')
  for (const route of held) await route.continue()
  await page.waitForLoadState('networkidle')
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Te damos la bienvenida')
})

test('the root address leads to the chat and keeps what it opens', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en?from=mail#settings/preferences')
  await expect(page.getByRole('heading', { name: 'Preferences' })).toBeVisible()
  await expect(page).toHaveURL(/\/chat\?from=mail#settings\/preferences$/)
})

test('a wrong address shows a way home, in Persian and in English', async ({ page }) => {
  await page.goto('/no/such/page')
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl')
  await expect(page.getByRole('heading')).toHaveText('این صفحه پیدا نشد')
  await page.goto('/en/no/such/page')
  await expect(page).toHaveURL(/:\d+\/no\/such\/page$/)
  await expect(page.locator('html')).toHaveAttribute('dir', 'ltr')
  await expect(page.getByRole('heading')).toHaveText('Page not found')
})

test('language, direction and colours are there before any script', async ({ page }) => {
  await page.route('**/assets/*.js', () => {})
  await page.emulateMedia({ colorScheme: 'light' })
  await page.goto('/auth/sign-in', { waitUntil: 'commit' })
  await expect(page.locator('html[lang="fa-IR"][dir="rtl"].light')).toBeAttached()
  await page.goto('/en/auth/sign-in', { waitUntil: 'commit' })
  await expect(page.locator('html[lang="en-US"][dir="ltr"].light')).toBeAttached()
})

test('a messenger, which runs no scripts, finds a description and a picture', async ({ page, browser }) => {
  const messenger = await browser.newPage({ javaScriptEnabled: false })
  await messenger.goto('/shared/chat/any')
  const content = (name: string) => messenger.locator(`meta[${name}]`).getAttribute('content')
  expect(await content('name="description"')).toContain('مدل')
  const picture = await page.request.get((await content('property="og:image"'))!)
  expect(picture.headers()['content-type']).toBe('image/png')
  await messenger.close()

  await page.goto('/en/auth/sign-in')
  await expect(page.getByLabel('E-mail')).toBeVisible()
  await expect(page.locator('meta[property="og:image"]')).toHaveCount(1)
  await expect(page.locator('meta[name="description"]')).toHaveAttribute('content', /^Ask/)
})

for (const [fault, file, status] of [
  ['a break of the line', 'index'],
  ['a break of the line', 'ChatPage'],
  ['an outage of the host', 'ChatPage', 503],
] as const)
  test(`after ${fault} at ${file}.js the app starts by itself`, async ({ page, pageErrors }) => {
    await signedInPerson(page)
    await page.goto('/en/chat')
    await expect(button(page, /^Choose a model/)).toBeVisible()
    let requests = 0
    let starts = 0
    await page.route('**/*', (route, request) => {
      if (request.isNavigationRequest()) starts++
      if (request.url().includes(`/assets/${file}-`) && request.url().endsWith('.js')) requests++
      if (!requests) return route.continue()
      return status ? route.fulfill({ status }) : route.abort()
    })
    await page.reload({ waitUntil: 'commit' })
    await expect.poll(() => requests).toBeGreaterThan(2)
    expect(starts).toBe(1)
    await page.unrouteAll()
    await expect(button(page, /^Choose a model/)).toBeVisible()
    pageErrors.splice(0)
  })

test('code that stays missing ends on the error page, and reloads nothing for ever', async ({
  page,
  pageErrors,
}) => {
  let starts = 0
  page.on('request', (request) => {
    if (request.isNavigationRequest()) starts += 1
  })
  await page.route('**/assets/SignUpPage-*.js', (route) => route.abort())
  await page.goto('/en/auth/sign-in')
  await page.locator('a[href*="/auth/sign-up"]').first().click()
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible()
  await expect(page).toHaveURL(/sign-up/)
  // The second one fails at the page's own preload.
  expect(starts).toBeLessThanOrEqual(3)
  expect(pageErrors.splice(0).join()).toContain('Failed to fetch')
  await page.unroute('**/assets/SignUpPage-*.js')
  await page.reload()
  await expect(page.getByLabel('Repeat password')).toBeVisible()
})

test('what was opened without a connection says so, and appears when it is back', async ({
  page,
  context,
}) => {
  await signedInPerson(page)
  await page.goto('/en/chat')
  // The toasts are there by then.
  await expect(page.getByRole('region', { name: 'Notices' })).toBeAttached()
  await context.setOffline(true)
  await page.getByRole('button', { name: /^Choose a model/ }).click()
  await expect(page.getByText('You’re offline.')).toBeVisible()
  await context.setOffline(false)
  await expect(page.getByPlaceholder('Search models')).toBeVisible()
  await expect(page.getByText('You’re offline.')).toBeHidden()
})

test('a page that can’t be loaded without a connection leaves the open one where it is', async ({
  page,
  context,
}) => {
  await page.goto('/en/auth/sign-in')
  await page.getByLabel('E-mail').fill('sara@example.com')
  // Toasts come after the page.
  await expect(page.getByRole('region', { name: 'Notices' })).toBeAttached()
  await page.waitForLoadState('networkidle')
  await context.setOffline(true)
  await page.getByRole('link', { name: 'Create an account' }).click()
  await expect(page.getByText('This page needs a connection.')).toBeVisible()
  await expect(page.getByLabel('E-mail')).toHaveValue('sara@example.com')
  await context.setOffline(false)
  await page.getByRole('link', { name: 'Create an account' }).click()
  await expect(page.getByLabel('Repeat password')).toBeVisible()
})

test('without the address of its service it starts nothing, and says what is missing', async ({
  page,
  pageErrors,
}) => {
  await page.route('**/auth/sign-in', async (route) => {
    const page = await (await route.fetch()).text()
    await route.fulfill({
      contentType: 'text/html',
      // The policy knows the page's own scripts only.
      body: page.replace(/<meta http-equiv[^>]+>/, '').replace(/"API_ENDPOINT":"[^"]*"/, '"API_ENDPOINT":""'),
    })
  })
  await page.goto('/auth/sign-in')
  await expect.poll(() => pageErrors.pop()).toContain('Missing public runtime config: API_ENDPOINT')
  await expect(page.locator('#zorvan')).toBeEmpty()
})

test('the page knows the edges that a phone keeps for itself', async ({ page }) => {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets: { top: 47, bottom: 34 } })
  await page.goto('/en/auth/sign-in')
  const insets = await page.evaluate(() => {
    const style = getComputedStyle(document.documentElement)
    return ['top', 'right', 'bottom', 'left'].map((side) => style.getPropertyValue(`--safe-${side}`))
  })
  expect(insets).toEqual(['47px', '0px', '34px', '0px'])
})

test('the mark waits for a slow line', async ({ page }) => {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Animation.enable')
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0 })
  await page.route(/assets\/.*\.js/, (route) => route.abort())
  await page.goto('/en')
  await expect(page.locator('#zorvan svg')).toHaveCSS('opacity', '0', { timeout: 1000 })
})
