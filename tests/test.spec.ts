import { expect, test } from './test'

test('clicks and key presses last as long as a person’s', async ({ page }) => {
  await page.setContent('<input>')
  const durations = await page.evaluateHandle(() => {
    const measured: number[] = []
    let start = 0
    for (const type of ['mousedown', 'keydown'])
      addEventListener(type, ({ timeStamp }) => {
        start = timeStamp
      })
    for (const type of ['mouseup', 'keyup'])
      addEventListener(type, ({ timeStamp }) => measured.push(timeStamp - start))
    return measured
  })
  const field = page.getByRole('textbox')
  await field.click()
  await page.mouse.click(10, 10)
  await field.press('a')
  await page.keyboard.press('a')
  const measured = await durations.jsonValue()
  expect(measured).toHaveLength(4)
  expect(Math.min(...measured)).toBeGreaterThan(80)
})
