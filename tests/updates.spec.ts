import { callsOf, failCalls } from './doubles'
import { signedInPerson } from './localService'
import { signOut } from './people'
import { expect, type Page, test } from './test'

const DAY_MS = 86_400_000

const bannerOf = (page: Page) => page.getByRole('status', { name: 'Update available' })
const buttonOf = (page: Page, name: string) => bannerOf(page).getByRole('button', { name })
const pillOf = (page: Page) => page.getByRole('button', { name: /UPDATE DEBUG/ })

async function open(page: Page, options: string) {
  await page.clock.install()
  await signedInPerson(page)
  await page.goto(`/en/chat?${options}`)
}

/** The updater loads late, so the clock runs on until its warm-up has passed. */
const skipWarmUpUntil = (page: Page, check: () => Promise<void>) =>
  expect(async () => {
    await page.clock.fastForward(12_000)
    await check()
  }).toPass({ intervals: [500] })

const untilOffered = (page: Page) =>
  skipWarmUpUntil(page, () => expect(bannerOf(page)).toBeVisible({ timeout: 500 }))

test('Android fails, retries, downloads, asks for permission and launches the installer', async ({
  page,
}) => {
  await open(page, 'as=android&update=9.0.0')
  await untilOffered(page)
  await expect(bannerOf(page)).toContainText(/Zorvan 9\.0\.0 is ready · 2\.9 MB/)

  await failCalls(page, 'transfer.download', 'http.get')
  await buttonOf(page, 'Install').click()
  await expect(bannerOf(page)).toContainText('The update failed')

  await failCalls(page)
  page.once('dialog', (permission) => permission.dismiss())
  await buttonOf(page, 'Try again').click()
  await expect(bannerOf(page)).toContainText(/\d+%/)
  // The page's own top bar stays in reach meanwhile.
  await page.getByRole('button', { name: /^Choose a model/ }).click({ trial: true })
  await expect(bannerOf(page)).toContainText('ready to install')
  expect(await callsOf(page, 'installer.install')).toEqual([])

  page.once('dialog', (permission) => permission.accept())
  await buttonOf(page, 'Install').click()
  await expect
    .poll(() => callsOf(page, 'installer.install'))
    .toEqual([[{ filePath: 'file:///cache/updates/Zorvan-9.0.0-9000.apk' }]])
  expect(await callsOf(page, 'transfer.download')).toHaveLength(2)
  expect(await callsOf(page, 'store.getUpdateInfo')).toEqual([])
})

for (const [fault, logged] of Object.entries({
  'bad-digest': 'digest check failed',
  cut: 'size check failed',
  error: 'Download failed with 500',
  foreign: 'Not signed by this application',
})) {
  test(`a faulty package is refused and deleted: ${fault}`, async ({ page }) => {
    await open(page, `as=android&debug=on&manifest=/testing/phone-update/${fault}/latest.json`)
    page.on('dialog', (permission) => permission.accept())
    await untilOffered(page)
    await buttonOf(page, 'Install').click()
    await expect(buttonOf(page, 'Try again')).toBeVisible()
    expect(await page.evaluate(() => window.ombrixPhone?.cache.list('updates'))).toEqual([])
    await pillOf(page).click()
    await expect(page.getByText(logged)).toBeVisible()
  })
}

test('"later" keeps quiet for three days, and the debug overlay says why', async ({ page }) => {
  await open(page, 'as=android&update=9.0.0&debug=on')
  await untilOffered(page)
  await buttonOf(page, 'Later').click()
  await pillOf(page).click()
  await expect(page.getByText('✗ not asked this app load')).toBeVisible()

  await page.clock.setSystemTime(Date.now() + 2.9 * DAY_MS)
  await page.reload()
  await pillOf(page).click()
  await skipWarmUpUntil(page, () =>
    expect(page.getByText('cooldown is holding the prompt')).toBeVisible({ timeout: 500 }),
  )
  await expect(bannerOf(page)).toBeHidden()

  await page.clock.setSystemTime(Date.now() + 3.1 * DAY_MS)
  await page.evaluate(() => window.resumeApp?.())
  await expect(bannerOf(page)).toBeVisible()
})

test('iOS opens the store, and remembers that over a sign-out', async ({ page }) => {
  await open(page, 'as=ios&update=1.1.0')
  await untilOffered(page)
  await buttonOf(page, 'Update').click()
  await expect(bannerOf(page)).toBeHidden()
  expect(await callsOf(page, 'store.getUpdateInfo')).toEqual([['US']])
  expect(await callsOf(page, 'store.openPage')).toHaveLength(1)
  await signOut(page)
  expect(await page.evaluate(() => localStorage.getItem('ombrix:app-update'))).toContain('openedAt')
})

test('the desktop restarts into what its shell has downloaded', async ({ page }) => {
  await open(page, 'as=desktop&update=9.0.0&fail=quitAndInstall')
  await untilOffered(page)
  await buttonOf(page, 'Restart now').click()
  await failCalls(page)
  await buttonOf(page, 'Restart now').click()
  await expect(bannerOf(page).getByRole('button')).toHaveCount(0)
  expect(await callsOf(page, 'quitAndInstall')).toHaveLength(2)
})

test('the installed web app makes room for its banner and reloads into the new version', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/chat?as=installed&update=9.0.0')
  const banner = page.getByRole('status').filter({ hasText: 'A new version is ready' })
  await expect(banner).toBeVisible()
  const bannerBox = await banner.boundingBox()
  const pageBox = await page.locator('[data-drawer-background]').boundingBox()
  expect(pageBox).toMatchObject({
    y: bannerBox!.height,
    height: page.viewportSize()!.height - bannerBox!.height,
  })

  await Promise.all([page.waitForEvent('load'), banner.getByRole('button', { name: 'Update' }).click()])
  await expect(page.getByRole('region', { name: 'Profile' })).toBeVisible()
  await expect(banner).toBeHidden()
})

test('what’s new shows once, and not on a first visit', async ({ page }) => {
  const banner = page.getByRole('status', { name: 'Zorvan has been updated' })
  const seenVersion = () => page.evaluate(() => localStorage.getItem('lastReleaseVersion'))
  await signedInPerson(page)
  await page.goto('/en/chat?debug=on')
  await expect(pillOf(page)).toBeVisible()
  await expect(banner).toBeHidden()
  const newest = await seenVersion()

  await page.evaluate(() => localStorage.setItem('lastReleaseVersion', '1.0.0'))
  await page.reload()
  await banner.getByRole('button', { name: 'See what’s new' }).click()
  await expect(page.getByRole('dialog', { name: 'What’s new' })).toContainText(newest!)
  const newestVersion = page.getByRole('dialog').getByText(newest!, { exact: true })
  await expect(newestVersion).toBeInViewport()
  await page.keyboard.press('End')
  await expect(newestVersion).not.toBeInViewport()

  await page.reload()
  await expect(pillOf(page)).toBeVisible()
  await expect(banner).toBeHidden()
})
