import { apiOf, holdBack, playMishap } from './localService'
import { serviceUrl } from './people'
import { expect, type Page, test } from './test'
import { bring, field, openNewChat, PICTURE } from './writing'

const picture = (name: string) => ({ ...PICTURE, name })

const tiles = (page: Page) => page.locator('[data-slot=attachment]')
const states = (page: Page) =>
  tiles(page).evaluateAll((all) => all.map((tile) => (tile as HTMLElement).dataset.state))

const pick = (page: Page, ...files: ReturnType<typeof picture>[]) =>
  page.locator('input[type=file]').setInputFiles(files)

const PAGE = 'https://example.com/picture'
/** What Safari adds to a picture that is copied from a page. */
const ADDRESS = { 'text/plain': PAGE, 'text/html': PAGE, 'text/uri-list': PAGE }

test('files come by picker, drop and paste, and go with the message', async ({ page }) => {
  await openNewChat(page)
  const downloads: string[] = []
  page.on('request', (request) => {
    if (request.url().startsWith(serviceUrl('/files/'))) downloads.push(request.url())
  })
  await pick(page, picture('sky.png'))
  await bring(page, 'dragover', ADDRESS, ['plan.pdf'])
  await expect(page.getByText('Drop files to attach them')).toBeVisible()
  await bring(page, 'drop', ADDRESS, ['plan.pdf'])
  await expect(page.getByText('Drop files to attach them')).toBeHidden()
  await bring(page, 'paste', ADDRESS, ['letter.pdf'])
  await expect(tiles(page)).toHaveCount(3)
  await expect.poll(() => states(page)).toEqual(['ready', 'ready', 'ready'])
  await expect(tiles(page).nth(1)).toContainText(/PDF\u2069 · 4 B/)
  await expect(field(page)).toHaveText('')
  // The model takes three.
  await bring(page, 'paste', ADDRESS, ['fourth.pdf'])
  await expect(page.getByText(/fourth\.pdf/)).toContainText('up to 3 files')

  await field(page).fill('What are these?')
  await field(page).press('Enter')
  await expect(tiles(page)).toHaveCount(0)
  const question = page.locator('[data-message-id]').first()
  await expect(question).toContainText('plan.pdf')
  await expect(question).toContainText('letter.pdf')
  await expect(page.getByText(/^Files: /)).toBeVisible()
  await expect(question.getByRole('img').first()).toBeVisible()
  expect(downloads).toEqual([])
})

test('a picture that is picked while the phone is turned is attached', async ({ page }) => {
  await page.addInitScript(() => localStorage.setItem('composerPreferredLayout', 'stacked'))
  await page.setViewportSize({ width: 390, height: 844 })
  await openNewChat(page)
  const picker = await page.locator('input[type=file]').elementHandle()
  await page.setViewportSize({ width: 844, height: 390 })
  await expect.poll(() => picker!.evaluate(({ isConnected }) => isConnected)).toBe(false)
  await picker!.setInputFiles(picture('sky.png'))
  await expect(tiles(page)).toHaveCount(1)
})

test('a failed upload keeps message and file until it is tried again', async ({ page }) => {
  const { email } = await openNewChat(page)
  await playMishap({
    operation: 'uploadAttachmentFile',
    email,
    refuse: { status: 413, code: 'FILE_TOO_LARGE' },
  })
  await pick(page, picture('sky.png'))
  await expect.poll(() => states(page)).toEqual(['error'])
  await expect(tiles(page)).toContainText('The file is larger than 50 MB.')
  await field(page).fill('What is this?')
  await field(page).press('Enter')
  await expect(page.getByText('Wait until all files are uploaded')).toBeVisible()
  await expect(field(page)).toHaveText('What is this?')

  const letGo = await holdBack(page, '/assets')
  await tiles(page).getByRole('button', { name: 'Try again' }).click()
  await expect.poll(() => states(page)).toEqual(['uploading'])
  letGo()
  await expect.poll(() => states(page)).toEqual(['ready'])
  await field(page).press('Enter')
  await expect(page.locator('[data-message-id]').first()).toContainText('What is this?')
})

test('a model without files says so, and takes none', async ({ page }) => {
  const releaseModels = await holdBack(page, '/catalogue')
  await openNewChat(page)
  await pick(page, picture('sky.png'))
  await expect.poll(() => states(page)).toEqual(['ready'])
  await page.keyboard.type('@elm')
  await page.keyboard.press('Enter')
  releaseModels()
  await expect(page.getByRole('option').first()).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(page.getByText('Files that Elm Reasoner doesn’t accept were removed')).toBeVisible()
  await expect(tiles(page)).toHaveCount(0)
  await page.getByRole('button', { name: 'Add files' }).click({ force: true })
  await expect(page.getByText('Elm Reasoner doesn’t accept files').first()).toBeVisible()
})

test('a question whose file was deleted elsewhere goes without it when it is tried again', async ({
  page,
}) => {
  await openNewChat(page)
  await pick(page, picture('sky.png'), picture('sea.png'))
  await expect.poll(() => states(page)).toEqual(['ready', 'ready'])
  const api = apiOf(page)
  const { assets } = await api.getAssetsByUser({ page: 1, limit: 30 })
  await api.deleteAsset(assets.find(({ originalFilename }) => originalFilename === 'sky.png')!.id)

  await field(page).fill('What are these?')
  await field(page).press('Enter')
  await expect(page.getByText('One of the attachments no longer exists')).toBeVisible()
  await page.getByRole('article').getByRole('button', { name: 'Try again' }).click()
  await expect(page.getByText(/^Files: sea\.png$/)).toBeVisible()
})
