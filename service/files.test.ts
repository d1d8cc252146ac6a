/*
 * Runs a test service and follows uploaded files through their life: how they are stored, with
 * which headers they are served, who may delete them and what is left afterwards. Each test starts
 * a service of its own, uploads as one user and fetches the address it gets back.
 */
import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { startTestService } from './testing/startTestService'

// Only the picture may open in the browser; HTML and SVG can carry scripts and are downloaded. A
// name without an extension or type ends in .bin.
it.each([
  ['photo.png', 'image/png', 'inline', /\.png$/],
  ['page.html', 'text/html', 'attachment', /\.html$/],
  ['drawing.svg', 'image/svg+xml', 'attachment', /\.svg$/],
  ['../../../../outside.txt', 'text/plain', 'attachment', /\.txt$/],
  ['نامه به مادر', '', 'attachment', /\.bin$/],
])('stores %s under a name of its own and serves it as %s, %s', async (name, type, disposition, address) => {
  const { as, store } = await startTestService()
  const asset = await as('mina').uploadAttachmentFile({ file: new File(['content'], name, { type }) })

  expect(asset.url).toMatch(address)
  // The folder holds exactly one file, called as in the address, so nothing of the given name
  // decides the path.
  expect(readdirSync(join(store.folder, 'files'))).toEqual([asset.url.split('/').at(-1)])
  expect(existsSync(join(store.folder, '..', 'outside.txt'))).toBe(false)
  const response = await fetch(asset.url)
  expect(await response.text()).toBe('content')
  expect(response.headers.get('content-disposition')).toMatch(new RegExp(`^${disposition};`))
  expect(response.headers.get('x-content-type-options')).toBe('nosniff')

  // Another user gets the same answer as for a file that doesn't exist, and the owner can still
  // delete it.
  await expect(as('omid').deleteAsset(asset.id)).rejects.toMatchObject({ status: 404 })
  await as('mina').deleteAsset(asset.id)
  expect((await fetch(asset.url)).status).toBe(404)
})

it('names a file with an apostrophe in full, and shows no cached copy of a deleted one', async () => {
  const { as } = await startTestService()
  const name = "plan d'été (2).pdf"
  const asset = await as('mina').uploadAttachmentFile({ file: new File(['content'], name) })
  const { headers } = await fetch(asset.url)
  // The pattern refuses raw apostrophes, brackets and asterisks, which the encoded form of the
  // header doesn't allow.
  const [, encoded] = /filename\*=UTF-8''([^'()*]+)$/.exec(headers.get('content-disposition')!)!
  expect(decodeURIComponent(encoded!)).toBe(name)

  const again = () => fetch(asset.url, { headers: { 'if-none-match': headers.get('etag')! } })
  // The tag still matches while the file exists. After the deletion the same request must get the
  // page for a missing file, not another 304.
  expect((await again()).status).toBe(304)
  await as('mina').deleteAsset(asset.id)
  expect(await (await again()).text()).toContain('This file wasn’t found')
})
