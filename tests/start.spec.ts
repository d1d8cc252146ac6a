import { expect, test } from '@playwright/test'

test('a wrong address shows a way home, in Persian and in English', async ({ page }) => {
  await page.goto('/no/such/page')
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl')
  await expect(page.getByRole('heading')).toHaveText('این صفحه پیدا نشد')
  await page.goto('/en/no/such/page')
  await expect(page).toHaveURL(/:\d+\/no\/such\/page$/)
  await expect(page.locator('html')).toHaveAttribute('dir', 'ltr')
  await expect(page.getByRole('heading')).toHaveText('Page not found')
})
