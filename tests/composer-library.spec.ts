import { apiOf, cutCalls, playMishap, signedInPerson } from './localService'
import { expect, type Page, test } from './test'

const dialog = (page: Page) => page.getByRole('dialog', { name: 'Choose files' })
const row = (page: Page, name: string) => dialog(page).getByRole('button', { name })
const ticked = (page: Page) => dialog(page).getByRole('button', { pressed: true })
const tiles = (page: Page) => page.locator('[data-slot=attachment]')

/** The library lists them in the order given. */
async function openWithUploads(page: Page, names: string[]) {
  const person = await signedInPerson(page)
  const ids: Record<string, string> = {}
  for (const name of names.toReversed()) {
    const type = name.endsWith('.pdf') ? 'application/pdf' : 'text/plain'
    ids[name] = (await apiOf(page).uploadAttachmentFile({ file: new File(['%PDF'], name, { type }) })).id
  }
  await page.goto('/en/chat')
  return { ...person, ids }
}

async function chooseSource(page: Page, name: string) {
  await page.getByRole('button', { name: 'Add files' }).click()
  await page.getByRole('menuitem', { name }).click()
}
const openLibrary = (page: Page) => chooseSource(page, 'Choose from your files')

test('earlier uploads are ticked in a range, within the rules, and sent', async ({ page }) => {
  const { ids } = await openWithUploads(page, ['a.pdf', 'b.txt', 'c.pdf', 'd.pdf', 'e.pdf'])
  await openLibrary(page)
  await expect(row(page, 'b.txt')).toContainText('doesn’t accept this type of file')
  await row(page, 'a.pdf').click()
  await page.keyboard.down('Shift')
  await row(page, 'e.pdf').hover()
  await expect(dialog(page).locator('[data-pending=select]')).toHaveText([/c\.pdf/, /d\.pdf/])
  await row(page, 'e.pdf').click()
  await page.keyboard.up('Shift')
  await expect(ticked(page)).toHaveText([/a\.pdf/, /c\.pdf/, /d\.pdf/])
  await expect(row(page, 'e.pdf')).toContainText('up to 3 files')
  await row(page, 'Add selected').click()
  await expect(page.getByRole('textbox')).toBeFocused()

  await apiOf(page).deleteAsset(ids['e.pdf']!)
  await openLibrary(page)
  await expect(dialog(page)).toContainText('3 of 4 selected')
  await row(page, 'c.pdf').click()
  await row(page, 'Add selected').click()
  await expect(tiles(page)).toHaveText([/a\.pdf/, /d\.pdf/])
  await page.getByRole('textbox').fill('Compare them')
  await page.keyboard.press('Enter')
  await expect(page.locator('[data-message-id]').first()).toContainText('d.pdf')

  // While the question is edited, the ticks are its files.
  await expect(page.getByRole('button', { name: 'Share', exact: true })).toBeVisible()
  await page.getByRole('textbox').press('ArrowUp')
  await openLibrary(page)
  await expect(ticked(page)).toHaveText([/a\.pdf/, /d\.pdf/])
  await row(page, 'a.pdf').click()
  await row(page, 'Add selected').click()
  await expect(tiles(page)).toHaveText([/d\.pdf/])
})

test('a ticked file that is deleted leaves the composer', async ({ page }) => {
  const { ids } = await openWithUploads(page, ['a.pdf', 'b.pdf', 'c.pdf'])
  await openLibrary(page)
  for (const name of ['a.pdf', 'b.pdf', 'c.pdf', 'Add selected']) await row(page, name).click()

  await apiOf(page).deleteAsset(ids['b.pdf']!)
  await openLibrary(page)
  await expect(page.locator('[data-sonner-toast]')).toContainText('have been deleted')
  await row(page, 'Cancel').click()
  await expect(tiles(page)).toHaveText([/a\.pdf/, /c\.pdf/])

  await page.getByRole('textbox').pressSequentially('/attachments\n')
  await page
    .getByRole('listitem')
    .filter({ hasText: 'a.pdf' })
    .getByRole('button', { name: /Delete/ })
    .click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect(tiles(page)).toHaveText([/c\.pdf/])
})

test('a failed upload keeps its place, and a failed second page its rows', async ({ page }) => {
  const names = Array.from({ length: 31 }, (_, index) => `file-${index + 10}.pdf`)
  const { email } = await openWithUploads(page, names)
  await playMishap({ operation: 'uploadAttachmentFile', email, refuse: { status: 500, code: 'INTERNAL' } })
  const chooser = page.waitForEvent('filechooser')
  await chooseSource(page, 'Upload from your device')
  await (await chooser).setFiles({
    name: 'new.pdf',
    mimeType: 'application/pdf',
    buffer: Buffer.from('%PDF'),
  })
  await expect(tiles(page)).toHaveAttribute('data-state', 'error')

  await openLibrary(page)
  await row(page, 'file-10').click()
  const cut = await cutCalls(page, /page=2/)
  await row(page, 'Load more').click()
  await expect(dialog(page).getByRole('alert')).toBeVisible({ timeout: 15_000 })
  await cut.mend()
  await row(page, 'Load more').click()
  await row(page, 'file-40').click()
  await expect(row(page, 'file-11')).toBeDisabled()
  await row(page, 'Add selected').click()
  await expect(tiles(page)).toHaveText([/new\.pdf/, /file-10/, /file-40/])
})
