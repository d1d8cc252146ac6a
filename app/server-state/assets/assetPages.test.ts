import type { Asset } from '@api/records'
import { expect, test } from 'vitest'
import { type AssetPages, findAsset, withAsset, withAssetBack, withoutAsset } from './assetPages'

const asset = (id: string, originalFilename = `${id}.pdf`): Asset => ({
  id,
  originalFilename,
  url: `/files/${id}.pdf`,
  type: 'file',
  mediaType: 'application/pdf',
  sizeBytes: 1,
  createdAt: '2026-01-01T00:00:00.000Z',
})
const list = (...pages: string[]): AssetPages => ({
  pageParams: pages.map((_, index) => index + 1),
  pages: pages.map((ids) => ({
    assets: [...ids].map((id) => asset(id)),
    totalItems: pages.join('').length,
    totalPages: pages.length,
  })),
})
const read = ({ pages }: AssetPages) => pages.map(({ assets }) => assets.map(({ id }) => id).join(''))

test('an upload comes first and counts once', () => {
  const data = withAsset(list('ab', 'c'), asset('n'))
  expect(read(data)).toEqual(['nab', 'c'])
  expect(data.pages.map(({ totalItems }) => totalItems)).toEqual([4, 4])

  const again = withAsset(data, asset('c', 'renamed.pdf'))
  expect(read(again)).toEqual(['nab', 'c'])
  expect(again.pages[1]).toMatchObject({ totalItems: 4, assets: [{ originalFilename: 'renamed.pdf' }] })
})

test.each([
  ['its own place', list('ab', 'cde'), ['ab', 'cde']],
  ['the last page when fewer are there', list('ab'), ['abe']],
])('a file that could not be deleted returns to %s', (_, now, expected) => {
  const place = findAsset(list('ab', 'cde'), 'e')!
  const data = withAssetBack(withoutAsset(now, 'e'), place)
  expect(read(data)).toEqual(expected)
})
