import { button, expect, type Page, test } from './test'

/** A page that layers have left alone: it takes the pointer and scrolls. */
async function expectFreePage(page: Page) {
  await expect.poll(() => page.evaluate(() => document.body.style.pointerEvents)).toBe('')
  await expect.poll(() => page.evaluate(() => document.body.style.overflow)).toBe('')
}

test.describe('by keyboard alone', () => {
  test('a dialog holds the focus, and Escape closes one layer at a time', async ({ page }) => {
    await page.goto('/en/playground/kit')
    const opener = button(page, 'Dialog')
    await opener.focus()
    await page.keyboard.press('Enter')
    const dialog = page.getByRole('dialog')
    await expect(dialog).toBeVisible()
    expect(await page.evaluate(() => document.body.style.pointerEvents)).toBe('none')

    const menu = dialog.getByRole('button', { name: 'Menu', exact: true })
    await menu.focus()
    await page.keyboard.press('Shift+Tab')
    await expect(dialog.locator(':focus')).toHaveCount(1)
    await menu.focus()
    await page.keyboard.press('Enter')
    await expect(page.getByRole('menu')).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(page.getByRole('menu')).toBeHidden()
    await expect(dialog).toBeVisible()
    await expect(menu).toBeFocused()

    await page.keyboard.press('Escape')
    await expect(dialog).toBeHidden()
    await expect(opener).toBeFocused()
    await expectFreePage(page)
  })

  test('an alert asks for the harmless answer first', async ({ page }) => {
    await page.goto('/en/playground/kit')
    await button(page, 'Confirm').press('Enter')
    await expect(button(page, 'Keep it')).toBeFocused()
    await page.mouse.click(5, 5)
    await expect(page.getByRole('alertdialog')).toBeVisible()
    await page.keyboard.press('Tab')
    await page.keyboard.press('Enter')
    await expect(page.getByRole('alertdialog')).toBeHidden()
    await expect(page.getByText('Deleted.')).toBeVisible()
    await expect(button(page, 'Confirm')).toBeFocused()
    await expectFreePage(page)
  })

  test('a select is opened, searched by typing and answered', async ({ page }) => {
    await page.goto('/en/playground/kit')
    const language = page.getByRole('combobox', { name: 'Select' })
    await language.press('Enter')
    await expect(page.getByRole('option', { name: 'فارسی' })).toBeFocused()
    await page.keyboard.type('esp')
    await expect(page.getByRole('option', { name: 'Español' })).toBeFocused()
    await page.keyboard.press('ArrowUp')
    await expect(page.getByRole('option', { name: 'English' })).toBeFocused()
    await page.keyboard.press('Enter')
    await expect(language).toHaveText('English')
    await expect(language).toBeFocused()
    await expectFreePage(page)

    await page.getByRole('combobox', { name: 'City' }).press('Enter')
    await expect(page.getByRole('option').first()).toBeFocused()
    await page.keyboard.press('End')
    await expect(page.getByRole('option').last()).toBeFocused()
    await expect(page.getByRole('option').last()).toBeInViewport({ ratio: 1 })
  })

  for (const [locale, menu, inwards, outwards, size] of [
    ['fa', 'منو', 'ArrowLeft', 'ArrowRight', 'اندازهٔ متن'],
    ['en', 'Menu', 'ArrowRight', 'ArrowLeft', 'Text size'],
  ] as const) {
    test(`a bound slider grows towards its side in ${locale}`, async ({ page }) => {
      await page.goto(`/${locale}/playground/kit`)
      const slider = page.getByRole('slider', { name: size })
      await slider.press(inwards)
      await expect(slider).toHaveAttribute('aria-valuenow', '17')
    })

    test(`a submenu opens towards its side in ${locale}`, async ({ page }) => {
      await page.goto(`/${locale}/playground/kit`)
      await button(page, menu).press('ArrowDown')
      await page.keyboard.press('ArrowDown')
      await page.keyboard.press(inwards)
      await expect(page.getByRole('menu')).toHaveCount(2)
      const [outer, inner] = await page.getByRole('menu').all()
      const [from, to] = [(await outer!.boundingBox())!, (await inner!.boundingBox())!]
      expect(to.x < from.x).toBe(locale === 'fa')
      await page.keyboard.press(outwards)
      await expect(page.getByRole('menu')).toHaveCount(1)
      await page.keyboard.press('Escape')
      await expect(button(page, menu)).toBeFocused()
    })
  }
})

test('letters and arrows are for a submenu that the mouse has opened', async ({ page }) => {
  await page.goto('/en/playground/kit')
  for (const keys of [[...'travel'], ['ArrowUp']]) {
    await button(page, 'Menu').click()
    await page.getByRole('menuitem', { name: 'Move to folder' }).click()
    await expect(page.getByRole('menu')).toHaveCount(2)
    for (const key of keys) await page.keyboard.press(key)
    await expect(page.getByRole('menuitem', { name: 'Travel' })).toBeFocused()
    await page.keyboard.press('Escape')
  }
})

test('panels and toasts above a dialog take clicks and leave it open', async ({ page }) => {
  await page.goto('/en/playground/kit')
  await button(page, 'Dialog').click()
  const dialog = page.getByRole('dialog').filter({ hasText: 'Everything in a dialog' })
  await dialog.getByRole('button', { name: 'Menu', exact: true }).click()
  await page.getByRole('menuitemcheckbox', { name: 'Pinned' }).click()
  await dialog.getByRole('combobox', { name: 'Select' }).click()
  await page.getByRole('option', { name: 'English' }).click()
  await expect(dialog.getByRole('combobox', { name: 'Select' })).toHaveText('English')

  await dialog.getByRole('button', { name: 'Popover' }).click()
  await page.getByLabel('Link name').fill('Sales')
  await page.keyboard.press('Escape')
  await expect(page.getByLabel('Link name')).toBeHidden()

  await dialog.getByRole('button', { name: 'Toast' }).click()
  await page.locator('[data-sonner-toast]', { hasText: 'You are offline' }).getByRole('button').click()
  await expect(page.getByText('You are offline')).toBeHidden()
  await expect(dialog).toBeVisible()

  await page.mouse.click(5, 5)
  await expect(dialog).toBeHidden()
  await expectFreePage(page)
})

for (const reducedMotion of ['no-preference', 'reduce'] as const) {
  test(`a menu hands over to a dialog without freezing the page, motion: ${reducedMotion}`, async ({
    page,
  }) => {
    await page.emulateMedia({ reducedMotion })
    await page.goto('/en/playground/kit')
    const menu = button(page, 'Menu')
    for (const close of ['Keep it', 'Delete']) {
      await menu.click()
      await page.getByRole('menuitem', { name: 'Delete' }).click()
      await page.getByRole('alertdialog').getByRole('button', { name: close }).click()
      await expect(page.getByRole('alertdialog')).toBeHidden()
      await expectFreePage(page)
      await expect(menu).toBeFocused()
      await expect(page.getByRole('tooltip')).toHaveCount(0)
    }
    await page.mouse.wheel(0, 300)
    await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(0)
  })
}

test('Enter and Escape belong to the input method while it composes', async ({ page }) => {
  await page.goto('/en/playground/kit')
  await button(page, 'Dialog').click()
  const dialog = page.getByRole('dialog')
  const email = dialog.getByLabel('E-mail')
  await email.fill('sara@example.com')
  const compose = (key: string) =>
    email.evaluate(
      (field, pressed) =>
        field.dispatchEvent(
          new KeyboardEvent('keydown', { key: pressed, keyCode: 229, bubbles: true, cancelable: true }),
        ),
      key,
    )
  expect(await compose('Enter')).toBe(false)
  await compose('Escape')
  await expect(dialog).toBeVisible()
  await email.press('Enter')
  await expect(dialog.getByText('Sent to')).toBeVisible()
})

test('a form speaks up after the field was left, and sends only what is right', async ({ page }) => {
  await page.goto('/fa/playground/kit')
  const email = page.getByLabel('ایمیل')
  await expect(email).toHaveAttribute('aria-invalid', 'false')
  await email.focus()
  await email.blur()
  await expect(email).toHaveAttribute('aria-invalid', 'true')
  await expect(email).toHaveAccessibleDescription(/پایان نشانی/)
  await email.fill('sara@example.com')
  await expect(email).toHaveAttribute('aria-invalid', 'false')
  await button(page, 'دعوت').click()
  await expect(page.getByText('فرستاده شد به')).toBeVisible()
})

test('a picture opens over everything, closes beside it and gives the focus back', async ({ page }) => {
  await page.goto('/en/playground/kit')
  const thumbnail = button(page, 'Mountains at night')
  await thumbnail.click()
  const viewer = page.getByRole('dialog', { name: 'Mountains at night' })
  await expect(viewer.getByRole('img')).toBeVisible()
  await viewer.getByRole('img').click()
  await expect(viewer).toBeVisible()
  await page.mouse.click(20, 450)
  await expect(viewer).toBeHidden()
  await expect(thumbnail).toBeFocused()
  await expectFreePage(page)
})

test('the playground lists its pages, on phones behind a button', async ({ page }) => {
  await page.goto('/en/playground/kit')
  const filter = page.getByRole('textbox', { name: 'Filter playground pages' })
  await filter.fill(' DOT ')
  await expect(page.getByRole('navigation').getByRole('link')).toHaveText(['Dot matrix loaders'])
  await filter.fill('surfaces')
  await expect(page.getByText('Nothing matches “surfaces”.')).toBeVisible()

  await page.setViewportSize({ width: 390, height: 800 })
  await button(page, 'Playground').click()
  await expect(filter).toHaveValue('surfaces')
  await filter.fill('')
  await page.getByRole('link', { name: 'Dot matrix loaders' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page).toHaveURL(/playground\/dot-matrix$/)
})

test('a toast raised before the toaster has loaded appears with it', async ({ page }) => {
  let wasHeldBack = false
  // Chunks are named by their hash, so the toaster's is known by its content.
  await page.route('**/assets/*.js', async (route) => {
    const response = await route.fetch()
    if ((await response.text()).includes('container-aria-label')) {
      await expect(button(page, 'Toast')).toBeFocused({ timeout: 60_000 })
      wasHeldBack = true
    }
    await route.fulfill({ response })
  })
  await page.goto('/en/playground/kit')
  await button(page, 'Toast').click()
  await expect(page.locator('[data-sonner-toast][data-type="error"]')).toHaveText(/You are offline/)
  expect(wasHeldBack).toBe(true)
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

test('a notice takes no press that was on its way when it came', async ({ page }) => {
  await page.goto('/en/playground/kit')
  const browser = await page.context().newCDPSession(page)
  await browser.send('Animation.enable')
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0 })
  await button(page, 'Toast').click()
  const notice = page.locator('[data-sonner-toast][data-type="error"]')
  await expect(notice).toBeVisible()
  await expect(notice).toHaveCSS('pointer-events', 'none')
  await browser.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await notice.getByRole('button').click()
  await expect(notice).toBeHidden()
})
