import { expect, type Page, test } from '@playwright/test'
import { putFinger } from './finger'
import { WITH_MOTION } from './motion'

test.use(WITH_MOTION)

test.use({ hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } })

const languages = [
  {
    locale: 'fa',
    drawer: 'کشوی پایین',
    menu: 'منو',
    submenu: 'انتقال به پوشه',
    pin: 'سنجاق‌شده',
    copy: 'کپی پاسخ',
  },
  {
    locale: 'en',
    drawer: 'Drawer, bottom',
    menu: 'Menu',
    submenu: 'Move to folder',
    pin: 'Pinned',
    copy: 'Copy answer',
  },
]

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** The drawer has arrived. */
const stands = (page: Page) =>
  expect.poll(() => page.getByRole('dialog').evaluate((panel) => panel.getAnimations().length)).toBe(0)

for (const { locale, drawer, menu, submenu, pin, copy } of languages) {
  test.describe(locale, () => {
    test.beforeEach(({ page }) => page.goto(`/${locale}/playground/kit`))

    test('a drawer follows the pull, and its list scrolls in peace', async ({ page }) => {
      await button(page, drawer).tap()
      const panel = page.getByRole('dialog')
      const list = panel.locator('[data-drawer-no-drag]')
      const lastGesture = page.locator('[data-last-gesture]')
      await expect(panel).toBeVisible()
      const top = async () => (await panel.boundingBox())!.y
      const shift = () => panel.evaluate((element) => getComputedStyle(element).translate)
      // Just after it opened, a pull is taken for the rest of the tap that opened it.
      await stands(page)
      await page.waitForFunction(
        (opened) => performance.now() - opened > 500,
        await page.evaluate(() => performance.now()),
      )
      const rest = await top()

      let finger = await putFinger(page, list, { y: 300 })
      await finger.move(0, -200)
      await finger.lift()
      await expect(lastGesture).toHaveText('scroll open-direction')
      await expect.poll(() => list.evaluate((element) => element.scrollTop)).toBeGreaterThan(100)
      expect(await top()).toBe(rest)

      finger = await putFinger(page, list, { y: 100 })
      await finger.move(0, 40)
      await finger.lift()
      await expect(lastGesture).toHaveText('scroll content-scrolls')
      expect(await top()).toBe(rest)

      await list.evaluate((element) => element.scrollTo(0, 0))
      finger = await putFinger(page, list, { y: 100 })
      await finger.move(0, 60)
      await expect(lastGesture).toHaveText('drag pull-at-edge')
      expect(await top()).toBeGreaterThan(rest + 30)
      // A finger that rests before it lifts throws nothing: the drawer goes back.
      await page.waitForFunction(
        (held) => performance.now() - held > 120,
        await page.evaluate(() => performance.now()),
      )
      await finger.lift()
      await expect.poll(shift).toMatch(/^(0px( 0px)?|none)$/)

      finger = await putFinger(page, list, { y: 100 })
      await finger.move(0, 400)
      await finger.lift()
      await expect(panel).toBeHidden()
      await expect.poll(() => page.evaluate(() => document.body.style.pointerEvents)).toBe('')
    })

    test('the slider in a drawer keeps its gesture', async ({ page }) => {
      await button(page, drawer).tap()
      const thumb = page.getByRole('dialog').getByRole('slider')
      await stands(page)
      const before = await thumb.getAttribute('aria-valuenow')
      const finger = await putFinger(page, thumb)
      await finger.move(80, 60)
      await finger.lift()
      await expect(thumb).not.toHaveAttribute('aria-valuenow', before!)
      await expect(page.locator('[data-last-gesture]')).toHaveText('–')
      await expect(page.getByRole('dialog')).toBeVisible()
    })

    test('a tap acts, a long press only tells the name', async ({ page }) => {
      const copies = page.locator('[data-copies]')
      const trigger = button(page, copy).first()
      await trigger.tap()
      await expect(copies).toHaveAttribute('data-copies', '1')
      await expect(page.getByRole('tooltip')).toHaveCount(0)

      const finger = await putFinger(page, trigger)
      await expect(page.getByRole('tooltip')).toHaveText(new RegExp(copy))
      const lingered = page.evaluate(measureLingering)
      await finger.lift()
      expect(await lingered).toBeGreaterThan(400)
      await expect(page.getByRole('tooltip')).toHaveCount(0)
      await expect(copies).toHaveAttribute('data-copies', '1')
      await trigger.tap()
      await expect(copies).toHaveAttribute('data-copies', '2')
    })

    test('menus open, lead deeper and close by tapping', async ({ page }) => {
      await button(page, menu).tap()
      await page.getByRole('menuitem', { name: submenu }).tap()
      await expect(page.getByRole('menu')).toHaveCount(2)
      await page.getByRole('menu').last().getByRole('menuitem').first().tap()
      await expect(page.getByRole('menu')).toHaveCount(0)

      await button(page, menu).tap()
      await page.getByRole('menuitemcheckbox', { name: pin }).tap()
      await expect(page.getByRole('menu')).toHaveCount(0)
      await button(page, menu).tap()
      await expect(page.getByRole('menuitemcheckbox', { name: pin })).not.toBeChecked()
      await page.touchscreen.tap(195, 30)
      await expect(page.getByRole('menu')).toHaveCount(0)
      await expect.poll(() => page.evaluate(() => document.body.style.pointerEvents)).toBe('')
    })
  })
}

/** Milliseconds from the lifted finger until the tooltip begins to close. */
async function measureLingering() {
  const liftedAt = await new Promise<number>((resolve) =>
    addEventListener('pointerup', ({ timeStamp }) => resolve(timeStamp), true),
  )
  while (document.querySelector('[data-state$="-open"]')) await new Promise(requestAnimationFrame)
  return performance.now() - liftedAt
}
