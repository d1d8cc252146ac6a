/*
 * Weighs the scripts of seven public pages against one budget.
 */
import type { Measure } from '../measure.ts'
import { scriptBytes } from './firstLoad.ts'

const PAGES = [
  'models',
  'knowledge',
  'knowledge/context-compaction',
  'releases',
  'download',
  'support',
  'tos',
]

/** A public page may be no heavier than the sign-in page. */
export const measure: Measure = async ({ browser, app }) => {
  const rows = []
  for (const path of PAGES) {
    // A page made by the browser itself has its own context, so scripts cached for one path don't
    // make the next look lighter.
    const visitor = await browser.newPage()
    const bytes = await scriptBytes(visitor, `${app}/${path}`, 'main h2')
    await visitor.close()
    rows.push({ what: `JavaScript before /${path}, gzip`, measured: bytes / 1024, budget: 168, unit: 'KB' })
  }
  return rows
}
