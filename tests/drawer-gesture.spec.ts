import { putFinger } from './finger'
import { WITH_MOTION } from './motion'
import { button, expect, type Page, test } from './test'

test.use(WITH_MOTION)

test.use({ hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } })

/** The drawer has arrived. */
const stands = (page: Page) =>
  expect.poll(() => page.getByRole('dialog').evaluate((panel) => panel.getAnimations().length)).toBe(0)

const wait = async (page: Page, ms: number) =>
  page.waitForFunction(
    ([since, time]) => performance.now() - since! > time!,
    [await page.evaluate(() => performance.now()), ms],
  )

for (const locale of ['fa', 'en']) {
  test.describe(locale, () => {
    test.beforeEach(({ page }) => page.goto(`/${locale}/playground/drawer-gesture`))

    test('a drawer follows the pull, and its list scrolls in peace', async ({ page }) => {
      await button(page, 'Scrollable list').tap()
      const panel = page.getByRole('dialog')
      const list = panel.locator('[data-drawer-no-drag]')
      const lastGesture = page.locator('[data-gesture-log] li').first()
      await expect(panel).toBeVisible()
      const top = async () => (await panel.boundingBox())!.y
      const shift = () => panel.evaluate((element) => getComputedStyle(element).translate)
      // Just after it opened, a pull is taken for the rest of the tap that opened it.
      await stands(page)
      await wait(page, 500)
      const rest = await top()

      let finger = await putFinger(page, list, { y: 300 })
      await finger.move(0, -200)
      await finger.lift()
      await expect(lastGesture).toContainText('scroll open-direction')
      await expect.poll(() => list.evaluate((element) => element.scrollTop)).toBeGreaterThan(100)
      expect(await top()).toBe(rest)

      finger = await putFinger(page, list, { y: 100 })
      await finger.move(0, 40)
      // The browser takes a pull for itself while the list still moves from a throw.
      await wait(page, 120)
      await finger.lift()
      await expect(lastGesture).toContainText('scroll content-scrolls')
      expect(await top()).toBe(rest)

      await list.evaluate((element) => element.scrollTo(0, 0))
      finger = await putFinger(page, list, { y: 100 })
      await finger.move(0, 60)
      await expect(lastGesture).toContainText('drag pull-at-edge')
      await expect.poll(top).toBeGreaterThan(rest + 30)
      // A finger that rests before it lifts throws nothing: the drawer goes back.
      await wait(page, 120)
      await finger.lift()
      await expect.poll(shift).toMatch(/^(0px( 0px)?|none)$/)

      finger = await putFinger(page, list, { y: 100 })
      await finger.move(0, 400)
      await finger.lift()
      await expect(panel).toBeHidden()
      await expect.poll(() => page.evaluate(() => document.body.style.pointerEvents)).toBe('')
    })

    test('the slider in a drawer keeps its gesture', async ({ page }) => {
      await button(page, 'Stress test').tap()
      const thumb = page.getByRole('dialog').getByRole('slider')
      await stands(page)
      const before = await thumb.getAttribute('aria-valuenow')
      const finger = await putFinger(page, thumb)
      await finger.move(80, 60)
      await finger.lift()
      await expect(thumb).not.toHaveAttribute('aria-valuenow', before!)
      await expect(page.locator('[data-gesture-log]')).toHaveCount(0)
      await expect(page.getByRole('dialog')).toBeVisible()
    })
  })
}
