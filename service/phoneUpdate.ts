import { createHash } from 'node:crypto'
import { Hono } from 'hono'

/** Not a real package: the simulated phone only downloads it and checks its digest. */
const PACKAGE = new Uint8Array(3_000_000).map((_, index) => index % 251)

/** What the update server of the directly installed phone application would answer. */
export const phoneUpdate = new Hono()
  .get('/latest.json', (context) =>
    context.json({
      versionCode: 9000,
      versionName: '9.0.0',
      url: 'zorvan.apk',
      size: PACKAGE.length,
      sha256: createHash('sha256').update(PACKAGE).digest('hex'),
      minAndroidRelease: 8,
      priority: 2,
      releasedAt: new Date(Date.now() - 2 * 24 * 3_600_000).toISOString(),
    }),
  )
  .get('/zorvan.apk', (context) =>
    context.body(PACKAGE, 200, { 'content-type': 'application/vnd.android.package-archive' }),
  )
