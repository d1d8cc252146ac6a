import { samplePerson } from './localService'
import { signIn } from './people'
import { seriousFaults } from './seriousFaults'
import { button, expect, type Page, test } from './test'

const sheet = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true })

test('a shared link opens the sheet; stepping and closing stay on the page', async ({ page }) => {
  await page.goto('/en/models/elm/reasoner')
  await expect(sheet(page, 'Elm Reasoner')).toContainText('Sample figures')
  await expect(page).toHaveTitle('Elm Reasoner · Models')
  expect(await seriousFaults(page)).toEqual([])

  await button(page, 'Next model').click({ clickCount: 3 })
  await expect(page).toHaveURL('/models/fir-coder')
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL('/models')
  await page.goBack()
  await expect(page).toHaveURL('about:blank')

  await page.goto('/models/no/such%20model')
  await expect(sheet(page, 'Model not found')).toBeVisible()
})

test('bars and cards open a sheet that Back closes, and the page keeps its place', async ({ page }) => {
  await page.goto('/en/models')
  const latency = page.getByRole('region', { name: 'Latency' }).getByRole('button')
  await expect(latency.first()).toHaveAccessibleName('0.10s Juniper Edge')
  await latency.last().click()
  await expect(sheet(page, 'Ginkgo 3 Heavy').getByRole('button', { name: 'Use this model' })).toBeDisabled()
  await expect(page).toHaveURL('/models/ginkgo-3-heavy')
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page).toHaveURL('/models')
  await expect(latency.last()).toBeInViewport()
  // A chart is one Tab stop.
  await latency.last().press('ArrowLeft')
  await expect(latency.nth(-2)).toBeFocused()
  await page.keyboard.press('Shift+Tab')
  await expect(page.getByRole('region', { name: 'Latency' }).locator(':focus')).toHaveCount(0)

  await button(page, 'Zorvan 1').click()
  const card = button(page, /^Kapok Community/)
  await expect(card).toBeInViewport()
  await card.click()
  await button(page, 'Next model').click()
  await expect(sheet(page, 'Alder 3')).toContainText('Legacy')
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL('/models')
  await expect(card).toBeFocused()
  await expect(card).toBeInViewport()
})

test('a visitor takes the finder’s model through sign-in into the chat', async ({ page }) => {
  await page.goto('/en/models')
  await button(page, 'Find my model').click()
  await expect(page).toHaveURL('/models#finder')
  // A reload that loses the hash brings the finder back.
  await page.goto('/en/models')
  await button(page, /^Everyday help/).click()
  await button(page, /^Not much/).click()
  await expect(page.getByRole('heading', { name: 'Birch 2.5' })).toBeVisible()
  await button(page, 'Start over').click()
  await button(page, /^Research and study/).click()
  await button(page, /^It’s critical/).click()
  await button(page, 'View specs').click()
  await expect(page).toHaveURL('/models/hazel-sonar')

  await sheet(page, 'Hazel Sonar').getByRole('button', { name: 'Use this model' }).click()
  await expect(page).toHaveURL(/\/auth\/sign-in/)
  await signIn(page, samplePerson('kian'))
  await expect(button(page, /^Choose a model: Hazel Sonar/)).toBeVisible()
})
