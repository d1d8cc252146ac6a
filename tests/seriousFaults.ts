import { AxeBuilder } from '@axe-core/playwright'
import type { Page } from '@playwright/test'

/** What would keep someone from using the page: one line for each kind of fault. */
export async function seriousFaults(page: Page) {
  const { violations } = await new AxeBuilder({ page }).analyze()
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 160)).join(' | ')}`)
}
