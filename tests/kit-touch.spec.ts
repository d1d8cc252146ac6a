import { putFinger } from './finger'
import { WITH_MOTION } from './motion'
import { button, expect, test } from './test'

test.use(WITH_MOTION)

test.use({ hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } })

const languages = [
  {
    locale: 'fa',
    menu: 'منو',
    submenu: 'انتقال به پوشه',
    pin: 'سنجاق‌شده',
    copy: 'کپی پاسخ',
  },
  {
    locale: 'en',
    menu: 'Menu',
    submenu: 'Move to folder',
    pin: 'Pinned',
    copy: 'Copy answer',
  },
]

for (const { locale, menu, submenu, pin, copy } of languages) {
  test.describe(locale, () => {
    test.beforeEach(({ page }) => page.goto(`/${locale}/playground/kit`))

    test('a tap acts, a long press only tells the name', async ({ page }) => {
      const copies = page.locator('[data-copies]')
      const trigger = button(page, copy).first()
      await trigger.tap()
      await expect(copies).toHaveAttribute('data-copies', '1')
      await expect(page.getByRole('tooltip')).toHaveCount(0)

      const finger = await putFinger(page, trigger)
      await expect(page.getByRole('tooltip')).toHaveText(new RegExp(copy))
      // The listener has to be there before the finger lifts.
      const lingering = await page.evaluateHandle(watchLingering)
      await finger.lift()
      expect(await lingering.evaluate(({ duration }) => duration)).toBeGreaterThan(400)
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
function watchLingering() {
  const lifted = new Promise<number>((resolve) =>
    addEventListener('pointerup', ({ timeStamp }) => resolve(timeStamp), true),
  )
  const duration = lifted.then(async (liftedAt) => {
    while (document.querySelector('[data-state$="-open"]')) await new Promise(requestAnimationFrame)
    return performance.now() - liftedAt
  })
  return { duration }
}

test('a long select scrolls with the finger', async ({ page }) => {
  await page.goto('/en/playground/kit')
  await page.getByRole('combobox', { name: 'City' }).tap()
  const option = (name: string) => page.getByRole('option', { name, exact: true })
  await expect(option('City 1')).toBeFocused()
  const finger = await putFinger(page, option('City 9'))
  await finger.move(0, -300)
  await finger.lift()
  await expect(option('City 1')).not.toBeInViewport()
})
