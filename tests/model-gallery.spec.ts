import { putFinger } from './finger'
import { playMishap, samplePerson, signedInPerson, signInQuietly } from './localService'
import { WITH_MOTION } from './motion'
import { serviceUrl } from './people'
import { seriousFaults } from './seriousFaults'
import { button, expect, type Locator, type Page, test } from './test'
import { textsOf } from './texts'

const trigger = (page: Page) => page.locator('#model-selector').getByRole('button', { includeHidden: true })
const cards = (page: Page) => page.locator('.model-card')
const card = (page: Page, name: string) => cards(page).filter({ has: page.getByText(name, { exact: true }) })
const search = (page: Page) => page.getByRole('searchbox')

async function openGallery(page: Page, locale = 'en') {
  await page.goto(`/${locale}/chat`)
  await expect(page.locator('.composer-text')).toBeVisible()
  await trigger(page).click()
}

/** Opens the favourites rail of a new person who has just favoured four models. */
async function openFavorites(page: Page, locale: string) {
  const person = await signedInPerson(page)
  const text = textsOf(locale)
  await openGallery(page, locale)
  for (const model of ['Alder 4', 'Birch 2.5', 'Cedar Pro', 'Cedar Lite']) {
    const heart = button(page, text('model-gallery.favorite').replace('{model}', model))
    const saved = page.waitForResponse((response) => isFavoritesWrite(response.request()))
    await heart.click()
    await saved
  }
  await page
    .getByRole('navigation')
    .getByRole('button', { name: text('favorites') })
    .click()
  await expect(cards(page)).toHaveText(['Alder 4', 'Birch 2.5', 'Cedar Pro', 'Cedar Lite'])
  return person
}

const isFavoritesWrite = (request: { url(): string; method(): string }) =>
  request.url().startsWith(serviceUrl('/')) &&
  request.url().includes('favorite') &&
  request.method() !== 'GET'

async function centerOf(element: Locator) {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

async function dragWithMouse(page: Page, name: string, onto: string) {
  const to = await centerOf(card(page, onto))
  await card(page, name).hover()
  await page.mouse.down()
  await page.mouse.move(to.x, to.y, { steps: 6 })
}

test('browse by company, search, read the specs and pick', async ({ page }) => {
  test.slow()
  await signedInPerson(page)
  await page.addInitScript(() => localStorage.setItem('ombrix:model-selector-rail', 'provider:Gone'))
  await openGallery(page)
  await expect(button(page, 'All')).toHaveAttribute('aria-pressed', 'true')
  await expect(search(page)).toBeFocused()
  await card(page, 'Birch 2.5').hover()
  await expect(page.locator('[data-slot="model-preview"]')).toContainText('Sep 2025')
  expect(await seriousFaults(page)).toEqual([])

  await button(page, 'Halden Labs 3').click()
  await expect(cards(page)).toHaveText(['Alder 4', 'Alder 4 Mini'])
  await button(page, 'Older models 1').click()
  await expect(card(page, 'Alder 3')).toBeVisible()
  await search(page).fill('eco')
  await expect(page.getByText('No models found')).toBeVisible()
  await button(page, 'All').click()
  await expect(button(page, 'Auto Eco')).toBeVisible()
  await expect(page.getByText('No models found')).toBeHidden()

  // Heart and information follow their card in the tab order.
  await search(page).fill('ginkgo heavy')
  for (let presses = 0; presses < 3; presses++) await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  const info = page.getByRole('dialog', { name: 'Ginkgo 3 Heavy' })
  await expect(info).toContainText('More requests than this sample can play')
  await expect(info.getByRole('button', { name: 'Use this model' })).toBeDisabled()
  expect(await seriousFaults(page)).toEqual([])
  await page.keyboard.press('Escape')
  await expect(button(page, 'About Ginkgo 3 Heavy')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(trigger(page)).toBeFocused()

  await page.keyboard.press('Enter')
  await expect(search(page)).toHaveValue('ginkgo heavy')
  await card(page, 'Ginkgo 3 Heavy').click()
  await expect(page.getByText('Ginkgo 3 Heavy isn’t answering right now')).toBeVisible()

  await trigger(page).click()
  await search(page).fill('elm')
  await button(page, 'About Elm Chat').click()
  await page.keyboard.press('Escape')
  // The mouse still rests on the button. Its tooltip takes one Escape, not all that follow.
  const tooltip = page.getByRole('tooltip')
  await expect(tooltip).toHaveText('About Elm Chat')
  await page.keyboard.press('Escape')
  await expect(tooltip).toHaveCount(0)
  await button(page, 'About Elm Chat').click()
  await button(page, 'Use this model').click()
  await expect(trigger(page)).toHaveText(/Elm Chat\s*Fathom/)
  await expect(page.getByRole('textbox')).toBeFocused()

  // "Auto Balanced" has these letters too, and is listed first.
  await trigger(page).click()
  await search(page).fill('ced')
  await page.keyboard.press('Enter')
  await expect(trigger(page)).toContainText('Cedar Pro')
})

test('the finder offers a model, and Back closes first the finder, then the gallery', async ({ page }) => {
  await signedInPerson(page)
  await page.goto('/en/models')
  // Its charts may still move the link.
  await page.getByRole('link', { name: 'Open Zorvan' }).last().press('Enter')
  await trigger(page).click()
  await button(page, /^Not sure which/).click()
  await button(page, /^Programming/).click()
  await expect(page.getByText('Question 2 of 2')).toBeVisible()
  await page.goBack()
  await expect(search(page)).toBeVisible()
  await page.goBack()
  await expect(search(page)).toBeHidden()
  await expect(page).toHaveURL('/chat')

  await trigger(page).click()
  await button(page, /^Not sure which/).click()
  await button(page, /^Not much/).click()
  await expect(page.getByRole('heading', { name: 'Alder 4' })).toBeVisible()
  expect(await seriousFaults(page)).toEqual([])
  await button(page, 'Use this model').click()
  await expect(trigger(page)).toContainText('Alder 4')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page).toHaveURL('/chat')
})

test('a failed catalogue can be read again, and a refused favourite says so', async ({ page }) => {
  const { email } = await signedInPerson(page)
  const refuse = { status: 400, code: 'BAD_REQUEST' }
  await playMishap({ email, operation: 'setFavoriteModels', refuse })
  await page.route(serviceUrl('/catalogue'), (route) => route.abort())
  await openGallery(page)
  await expect(page.getByRole('dialog').getByRole('alert')).toBeVisible()
  await page.unroute(serviceUrl('/catalogue'))
  await page.getByRole('dialog').getByRole('alert').getByRole('button').click()

  await button(page, 'Favourite: Alder 4').click()
  await expect(page.getByText('Your favourites couldn’t be saved.')).toBeVisible()
  await expect(button(page, 'Favourite: Alder 4')).toHaveAttribute('aria-pressed', 'false')
})

test('an allow-list narrows the gallery, and Regenerate keeps the automatic model', async ({ page }) => {
  await signInQuietly(page, samplePerson('omid'))
  await page.goto('/en/chat')
  await page.getByRole('button', { name: /Owner/ }).click()
  await page.getByRole('button', { name: /^Sepidar Team/ }).click()
  await trigger(page).click()
  await expect(cards(page)).toHaveText(['Alder 4', 'Birch 2.5'])
  await button(page, 'Auto Eco').click()

  await page.getByRole('textbox').fill('A question')
  await page.keyboard.press('Enter')
  await button(page, 'Regenerate').click({ timeout: 30_000 })
  await expect(page.getByRole('option')).toHaveText([/same model/, 'Alder 4', 'Birch 2.5'])
})

for (const locale of ['en', 'fa']) {
  test.describe(`favourites are put in order (${locale})`, () => {
    // Once with the slides running: they must not disturb the measuring.
    if (locale === 'en') test.use(WITH_MOTION)
    test.slow()

    test('with a mouse, and by keyboard', async ({ page }) => {
      const { email } = await openFavorites(page, locale)
      await dragWithMouse(page, 'Alder 4', 'Cedar Pro')
      await expect(cards(page)).toHaveText(['Birch 2.5', 'Cedar Pro', 'Alder 4', 'Cedar Lite'])
      const saved = page.waitForResponse((response) => isFavoritesWrite(response.request()))
      await page.mouse.up()
      expect(await (await saved).text()).toMatch(/birch-2.5.*cedar-pro.*alder-4.*cedar-lite/)
      const stored = ['Birch 2.5', 'Cedar Pro', 'Alder 4', 'Cedar Lite']

      // Escape restores the order, and neither it nor the release closes the gallery.
      await dragWithMouse(page, 'Cedar Lite', 'Birch 2.5')
      await expect(cards(page).first()).toHaveText('Cedar Lite')
      await page.keyboard.press('Escape')
      await page.mouse.up()
      await expect(cards(page)).toHaveText(stored)

      await playMishap({
        email,
        operation: 'setFavoriteModels',
        refuse: { status: 400, code: 'BAD_REQUEST' },
      })
      await dragWithMouse(page, 'Birch 2.5', 'Cedar Pro')
      await page.mouse.up()
      await expect(page.getByText(textsOf(locale)('favorites-not-saved'))).toBeVisible()
      await expect(cards(page)).toHaveText(stored)

      await card(page, 'Birch 2.5').getByRole('button').last().focus()
      await page.keyboard.press(locale === 'fa' ? 'ArrowLeft' : 'ArrowRight')
      await page.keyboard.press('ArrowDown')
      await expect(cards(page)).toHaveText(['Cedar Pro', 'Alder 4', 'Birch 2.5', 'Cedar Lite'])

      // Five pixels are still a click.
      const { x, y } = await centerOf(card(page, 'Cedar Lite'))
      await page.mouse.move(x, y)
      await page.mouse.down()
      await page.mouse.move(x + 5, y)
      await page.mouse.up()
      await expect(trigger(page)).toContainText('Cedar Lite')
    })

    test.describe('on a phone', () => {
      test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

      test('with a finger, from the handle only', async ({ page }) => {
        await openFavorites(page, locale)
        async function dragWithFinger(from: Locator, onto: string) {
          const [start, end] = [await centerOf(from), await centerOf(card(page, onto))]
          const finger = await putFinger(page, from)
          await finger.move(end.x - start.x, end.y - start.y)
          // Lifted at speed, it would start a fling, and the browser would spend the next tap on stopping that.
          await finger.move(4, 0)
          await finger.lift()
        }

        await dragWithFinger(card(page, 'Alder 4'), 'Cedar Pro')
        await dragWithFinger(card(page, 'Cedar Lite').getByRole('button').last(), 'Birch 2.5')
        await expect(cards(page)).toHaveText(['Alder 4', 'Cedar Lite', 'Birch 2.5', 'Cedar Pro'])
        await card(page, 'Cedar Pro').tap()
        await expect(trigger(page)).toContainText('Cedar Pro')
      })
    })
  })
}
