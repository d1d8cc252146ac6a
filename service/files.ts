import { randomUUID } from 'node:crypto'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { ContentPart } from '../api/content'
import type { Asset } from '../api/records'
import { checkTexts } from './checkInput'
import { ServiceError, type Services } from './route'
import { readSetting, writeSetting } from './settings'
import type { Store } from './store'

interface AssetRow {
  id: string
  ownerId: string
  extension: string
  mediaType: string
  originalFilename: string | null
  sizeBytes: number
  createdAt: string
}

export const MAX_FILE_SIZE = 50 * 1024 * 1024

/** Pictures that a browser draws without running anything in them. */
const SHOWN_IN_PLACE = new Set(['image/png', 'image/jpeg', 'image/gif', 'image/webp', 'image/avif'])

/** For people who open the link of a deleted document. */
const MISSING_PAGE = `<!doctype html>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta name="color-scheme" content="light dark">
<title>404</title>
<p lang="fa" dir="rtl">این فایل پیدا نشد. شاید حذف شده باشد.</p>
<p lang="en" dir="ltr">This file wasn’t found. It may have been deleted.</p>
`

/** User-given names are only displayed. Files are stored by id. */
export function saveFile(
  { store, origin }: Pick<Services, 'store' | 'origin'>,
  ownerId: string,
  {
    name,
    mediaType,
    bytes,
    createdAt,
  }: { name: string | null; mediaType: string; bytes: Uint8Array; createdAt?: string },
): Asset {
  const row: AssetRow = {
    id: randomUUID(),
    ownerId,
    extension: /\.([a-z0-9]{1,8})$/i.exec(name ?? '')?.[1]?.toLowerCase() ?? 'bin',
    mediaType: mediaType.split(';')[0] || 'application/octet-stream',
    originalFilename: name,
    sizeBytes: bytes.byteLength,
    createdAt: createdAt ?? new Date().toISOString(),
  }
  mkdirSync(join(store.folder, 'files'), { recursive: true })
  writeFileSync(pathOf(store, row), bytes)
  store.insert('assets', { ...row })
  return toAsset(origin, row)
}

export const toAsset = (origin: string, row: AssetRow): Asset => ({
  id: row.id,
  url: `${origin}/files/${row.id}.${row.extension}`,
  type: row.mediaType.startsWith('image/') ? 'image' : 'file',
  mediaType: row.mediaType,
  originalFilename: row.originalFilename,
  sizeBytes: row.sizeBytes,
  createdAt: row.createdAt,
})

export const listFiles = (store: Store, ownerId: string, limit: number, offset: number) => ({
  rows: store.all<AssetRow>(
    'SELECT * FROM assets WHERE ownerId = ? ORDER BY createdAt DESC, id LIMIT ? OFFSET ?',
    ownerId,
    limit,
    offset,
  ),
  total: store.one<{ total: number }>('SELECT count(*) AS total FROM assets WHERE ownerId = ?', ownerId)!
    .total,
})

export function deleteFile(store: Store, ownerId: string, id: string) {
  const row = findFile(store, id)
  if (row?.ownerId !== ownerId) throw new ServiceError(404, 'ASSET_NOT_FOUND')
  store.run('DELETE FROM assets WHERE id = ?', id)
  store.afterCommit(() => rmSync(pathOf(store, row), { force: true }))
}

/**
 * Returns the files of a question as content parts. Users can only attach their own files, or those that
 * an edited question already `held`, without the deleted ones.
 */
export function attach(
  { store, origin }: Services,
  ownerId: string,
  ids: string[] = [],
  held: ContentPart[] = [],
): ContentPart[] {
  return checkTexts(ids).flatMap((id): ContentPart | [] => {
    const row = findFile(store, id)
    const kept = held.find((part) => fileAddress(part)?.startsWith(`${origin}/files/${id}.`))
    if (kept) return row ? kept : []
    if (row?.ownerId !== ownerId) throw new ServiceError(422, 'ATTACHMENT_NOT_FOUND')
    const { url, type, mediaType, originalFilename } = toAsset(origin, row)
    const about = { mediaType, filename: originalFilename ?? undefined }
    return type === 'image' ? { type, image: url, ...about } : { type: 'file', data: url, ...about }
  })
}

/** Where the file lies that a part of a message shows. */
export function fileAddress(part: ContentPart): string | undefined {
  if (part.type === 'image') return part.image
  if (part.type === 'file') return part.data
}

/** Files are public by their random name, since images are loaded without a token. */
export function serveFile(store: Store, name: string, { headers }: Request): Response {
  const row = findFile(store, name.replace(/\..*$/, ''))
  if (!row) return new Response(MISSING_PAGE, { status: 404, headers: { 'content-type': 'text/html' } })
  // A file never changes, but a deleted one must not come from the browser's cache.
  const cache = { etag: `"${row.id}"`, 'cache-control': 'private, no-cache' }
  if (headers.get('if-none-match') === cache.etag) return new Response(null, { status: 304, headers: cache })
  const inPlace = SHOWN_IN_PLACE.has(row.mediaType)
  const filename = headerValue(row.originalFilename ?? `${row.id}.${row.extension}`)
  return new Response(readFileSync(pathOf(store, row)), {
    headers: {
      ...cache,
      'content-type': row.mediaType,
      'content-disposition': `${inPlace ? 'inline' : 'attachment'}; filename*=UTF-8''${filename}`,
      'content-security-policy': "default-src 'none'; sandbox",
      'x-content-type-options': 'nosniff',
      'cross-origin-resource-policy': 'cross-origin',
    },
  })
}

/** `encodeURIComponent` leaves the apostrophe, which separates the parts of a `filename*`. */
const headerValue = (name: string) =>
  encodeURIComponent(name).replace(/['()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`)

/** Updates the absolute URLs in messages when the port has changed. */
export function moveAddresses(store: Store, origin: string) {
  const known = readSetting<string>(store, '', 'origin')
  if (known === origin) return
  writeSetting(store, '', 'origin', origin)
  if (!known) return
  for (const [table, column] of [
    ['messages', 'contentParts'],
    ['shares', 'messages'],
  ]) {
    store.run(
      `UPDATE ${table} SET ${column} = replace(${column}, ?, ?) WHERE ${column} LIKE '%/files/%'`,
      `${known}/files/`,
      `${origin}/files/`,
    )
  }
}

const findFile = (store: Store, id: string) => store.one<AssetRow>('SELECT * FROM assets WHERE id = ?', id)
const pathOf = (store: Store, row: AssetRow) => join(store.folder, 'files', `${row.id}.${row.extension}`)
