import type { Page } from '@playwright/test'
import type { Measure } from '../measure.ts'
import { middleOf } from '../threadTime.ts'

const OPENINGS = 5

/** The workspace's settings: opening them from the cache, and how soon a second window shows a change. */
export const measure: Measure = async ({ signIn, createPerson }) => {
  const person = await createPerson()
  const page = await signIn(person)
  const other = await signIn(person)
  await selectorOf(other).getByText('Owner').first().waitFor()

  const openings: number[] = []
  for (let turn = 0; turn < OPENINGS; turn++) {
    await page.keyboard.press('Escape')
    await page.getByRole('dialog', { name: 'Workspace settings' }).waitFor({ state: 'detached' })
    await selectorOf(page).getByRole('button').first().click()
    openings.push(await selectorOf(page).getByRole('button', { name: 'Settings' }).evaluate(timeOpening))
  }

  await page.getByRole('button', { name: 'Change', exact: true }).click()
  await page.getByLabel('Workspace name').fill('Renamed')
  const savedAt = performance.now()
  await page.keyboard.press('Enter')
  await other.waitForFunction(() => document.body.textContent?.includes('Renamed'))
  const followedMs = performance.now() - savedAt

  return [
    {
      what: 'opening workspace settings from the cache',
      measured: middleOf(openings),
      budget: 100,
      unit: 'ms',
    },
    { what: 'a second window shows a renamed workspace', measured: followedMs, budget: 1000, unit: 'ms' },
  ]
}

const selectorOf = (page: Page) => page.getByRole('region', { name: 'Workspace', exact: true })

/** From the click until the frame with the panel's last section has been drawn. */
async function timeOpening(button: HTMLElement) {
  const clickedAt = performance.now()
  button.click()
  do await new Promise(requestAnimationFrame)
  while (!document.querySelector('[aria-label="Danger zone"]'))
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - clickedAt
}
