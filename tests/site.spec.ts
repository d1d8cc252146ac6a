import { signedInPerson } from './localService'
import { seriousFaults } from './seriousFaults'
import { expect, test } from './test'

const ARTICLE = 'What does “Context compacted” mean?'

test('a visitor searches, reads the article, and goes by the footer to the releases and downloads', async ({
  page,
}) => {
  await page.goto('/en/knowledge')
  const search = page.getByRole('textbox', { name: 'Search the knowledge base' })
  await search.fill('<b>')
  await expect(page.getByText('No article matches your search')).toBeVisible()
  await search.fill('QUOTATION')
  await expect(page.locator('mark')).toHaveText('quotation')
  await page.getByRole('button', { name: ARTICLE }).click()
  await expect(page).toHaveTitle(`${ARTICLE} — Zorvan`)
  await expect(page.locator('.kb-prose h2')).toHaveCount(7)

  const footerLink = (name: string) => page.getByRole('contentinfo').getByRole('link', { name })
  await footerLink('Release notes').click()
  await expect(page.getByRole('heading', { name: 'What’s new in Zorvan' })).toBeInViewport()
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).click()
  await expect(page.locator('.kb-prose')).toBeAttached()
  await expect(footerLink('Release notes')).toBeInViewport()
  await page.goForward()
  await page.getByRole('button', { name: 'Show more (15)' }).click()
  await expect(page.getByRole('heading', { level: 3 })).toHaveCount(19)
  await expect(page.getByText('3.2.0', { exact: true })).toBeInViewport()
  await footerLink('Release notes').click()
  await expect(page.getByRole('heading', { name: 'What’s new in Zorvan' })).toBeInViewport()

  await footerLink('Downloads').click()
  await expect(page.getByRole('link', { name: /^Download for/ })).toBeInViewport()
  await page.goto('/en/download?platform=darwin&platform=win')
  await expect(page.getByRole('link', { name: 'Download for macOS, Apple Silicon' })).toHaveAttribute(
    'href',
    /^https:\/\/downloads\.zorvan\.example\/zorvan\/apps\/desktop\/Zorvan-[\d.]+-arm64\.dmg$/,
  )
})

test('Persian finds the article whatever the digits, and an unknown article is a 404', async ({ page }) => {
  await page.goto('/fa/knowledge')
  await page.getByRole('textbox').fill('800 واژه')
  await expect(page.getByRole('main').getByRole('listitem')).toContainText('۸۰۰ واژه')
  await page.goto('/en/knowledge/constructor')
  await expect(page.getByRole('heading')).toHaveText('Page not found')
})

test('the terms are Persian in every language, and a fragment scrolls to its section', async ({ page }) => {
  await page.goto('/en/tos#8-fair-use')
  const heading = page.locator('[lang="fa"][dir="rtl"] [id="8-fair-use"]')
  await expect(heading).toBeInViewport()
  await heading.click({ trial: true })
  await page.keyboard.press('End')
  await expect(page.getByRole('contentinfo')).toBeInViewport()
})

for (const path of [
  'knowledge',
  'knowledge/context-compaction',
  'releases',
  'download',
  'support',
  'tos',
  'tos#8-fair-use',
  'account-deletion',
]) {
  test(`/${path} has one h1, is accessible on a phone, and loads no chat code`, async ({ page }) => {
    const chatCode: string[] = []
    page.on('request', (request) => {
      if (/assets\/(chat|composer)-/.test(request.url())) chatCode.push(request.url())
    })
    await page.setViewportSize({ width: 390, height: 844 })
    await page.goto(`/fa/${path}`)
    await expect(page.getByRole('heading', { level: 1 })).toHaveCount(1)
    expect(await seriousFaults(page)).toEqual([])
    expect(chatCode).toEqual([])
  })
}

test.describe('west of Greenwich, in the desktop app', () => {
  test.use({ timezoneId: 'Pacific/Honolulu' })

  test('releases keep their day and name the installed build; there is no download page', async ({
    page,
  }) => {
    await signedInPerson(page)
    await page.goto('/en/releases?as=desktop')
    await expect(page.getByRole('listitem').first()).toContainText(
      /August 13, 2026\s*Desktop 3\.2\.4\s*Installed/,
    )
    await page.goto('/en/download')
    await expect(page).toHaveURL(/\/chat$/)
  })
})

test('the static pages need no other host; the maintenance page remembers its language', async ({
  page,
  baseURL,
}) => {
  const origins = new Set<string>()
  page.on('request', (request) => origins.add(new URL(request.url()).origin))
  await page.goto('/security-verification.html')
  await expect(page.getByRole('region', { name: 'Captcha verification' })).toHaveText('::CAPTCHA_BOX::')

  await page.evaluate(() => localStorage.setItem('zorvan-lang', 'constructor'))
  await page.goto('/emergency.html')
  await expect(page.getByRole('heading')).toHaveText('We’ll be right back.')
  await page.getByRole('button', { name: 'العربية' }).click()
  await page.reload()
  await expect(page.locator('html[lang="ar"][dir="rtl"] h1')).toHaveText('سنعود بعد قليل.')
  const fonts = await page.evaluate(() =>
    Promise.all([...document.fonts].map((font) => font.load().then(({ family }) => family))),
  )
  expect(fonts).toEqual(['Rubik', 'Vazirmatn'])
  expect([...origins]).toEqual([baseURL])
})

test('whoever is stuck at sign-in finds the support overlay, and Back closes it', async ({ page }) => {
  await page.goto('/en/auth/sign-in')
  await page.getByRole('link', { name: 'Contact support' }).click()
  await page.getByRole('button', { name: 'Send a request' }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page).toHaveURL(/\/support$/)
})
