import { AxeBuilder } from '@axe-core/playwright'
import type { Page } from '@playwright/test'

/** Merging the results of several frames takes much longer than the check, and most pages have only one. */
export const accessibilityCheck = (page: Page) =>
  new AxeBuilder({ page }).setLegacyMode(page.frames().length === 1).options({ resultTypes: ['violations'] })

/** Serious accessibility violations, one line for each. */
export async function seriousFaults(page: Page) {
  const { violations } = await accessibilityCheck(page).analyze()
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 160)).join(' | ')}`)
}
