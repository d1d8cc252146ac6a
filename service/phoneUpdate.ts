import { createHash } from 'node:crypto'
import { Hono } from 'hono'

/** A digest that doesn't match, a download cut short, a 500 for the package, somebody else's certificate. */
type Fault = 'bad-digest' | 'cut' | 'error' | 'foreign'

const PACKAGE_BYTES = 3_000_000

/** What the update server of the directly installed phone application would answer. */
export function phoneUpdate(fault?: Fault) {
  const file = samplePackage(fault === 'foreign' ? 'stranger' : 'zorvan')
  const sha256 = createHash('sha256')
    .update(fault === 'bad-digest' ? 'another file' : file)
    .digest('hex')

  return new Hono()
    .get('/latest.json', (context) =>
      context.json({
        versionCode: 9000,
        versionName: '9.0.0',
        url: 'zorvan.apk',
        size: file.length,
        sha256,
        minAndroidRelease: 8,
        priority: 2,
        releasedAt: new Date(Date.now() - 2 * 24 * 3_600_000).toISOString(),
      }),
    )
    .get('/zorvan.apk', (context) => {
      if (fault === 'error') return context.text('Internal Server Error', 500)
      const body = fault === 'cut' ? file.subarray(0, file.length / 2) : file
      return context.body(body, 200, { 'content-type': 'application/vnd.android.package-archive' })
    })
}

/** Not a real package: its first line names the id and certificate that the simulated installer compares. */
function samplePackage(certificate: string) {
  return Buffer.alloc(PACKAGE_BYTES, `app.zorvan ${certificate}\n`)
}
