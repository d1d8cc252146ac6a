import { WITH_MOTION } from './motion'
import { expect, type Page, test } from './test'

test.use(WITH_MOTION)

const STATES = 21

/** How much of each state's stage is drawn upon, from 0 to 1, and a print to tell the pictures apart. */
async function lookAtStates(page: Page) {
  const stages = page.locator('[data-state] > div:first-of-type')
  await expect(stages).toHaveCount(STATES)
  const seen: { state: string; ink: number; print: string }[] = []
  for (const stage of await stages.all()) {
    const picture = (await stage.screenshot()).toString('base64')
    const ink = await page.evaluate(async (data) => {
      const image = new Image()
      image.src = `data:image/png;base64,${data}`
      await image.decode()
      const canvas = Object.assign(document.createElement('canvas'), {
        width: image.width,
        height: image.height,
      })
      const context = canvas.getContext('2d')!
      context.drawImage(image, 0, 0)
      const { data: pixels } = context.getImageData(0, 0, image.width, image.height)
      const ground = pixels.slice(20 * 4, 23 * 4)
      let drawn = 0
      for (let i = 0; i < pixels.length; i += 4)
        if (Math.abs(pixels[i]! - ground[0]!) + Math.abs(pixels[i + 1]! - ground[1]!) > 60) drawn++
      return drawn / (pixels.length / 4)
    }, picture)
    seen.push({ state: (await stage.locator('..').getAttribute('data-state'))!, ink, print: picture })
  }
  return seen
}

const passFrames = (page: Page) =>
  page.evaluate(async () => {
    for (let i = 0; i < 10; i++) await new Promise(requestAnimationFrame)
  })

for (const colorScheme of ['light', 'dark'] as const) {
  test(`all states hold their pose under reduced motion, ${colorScheme}`, async ({ page }) => {
    await page.emulateMedia({ colorScheme, reducedMotion: 'reduce' })
    await page.goto('/en/playground/jellyfish')
    const first = await lookAtStates(page)
    for (const { state, ink } of first) expect(ink, state).toBeGreaterThan(0.04)
    expect(new Set(first.map(({ print }) => print)).size).toBe(STATES)
    const markup = () =>
      page.locator('[data-state]').evaluateAll((cards) => cards.map((card) => card.innerHTML))
    const before = await markup()
    await passFrames(page)
    expect(await markup()).toEqual(before)
    expect(
      await page.evaluate(
        () => document.getAnimations().filter(({ playState }) => playState === 'running').length,
      ),
    ).toBe(0)
  })
}

test('a state moves while it is seen, its scenery stays, and out of sight it rests', async ({ page }) => {
  await page.goto('/en/playground/jellyfish')
  const card = page.locator('[data-state="working"]')
  await card.scrollIntoViewIfNeeded()
  const read = () =>
    card
      .locator('svg')
      .first()
      .evaluate((svg) => {
        const box = (selector: string) => svg.querySelector(selector)!.getBoundingClientRect().top
        return {
          tentacle: svg.querySelector('[data-jelly="tentacle"] path')!.getAttribute('d'),
          smile: box('[data-jelly="eye"]'),
          desk: box('[data-jelly="world"] path'),
          animations: svg.getAnimations({ subtree: true }).length,
        }
      })
  const moments = [await read()]
  await expect(async () => {
    moments.push(await read())
    const tops = moments.map(({ smile }) => smile)
    expect(Math.max(...tops) - Math.min(...tops)).toBeGreaterThan(0.5)
  }).toPass({ intervals: [200] })
  expect(new Set(moments.map(({ tentacle }) => tentacle)).size).toBeGreaterThan(1)
  for (const { desk } of moments) expect(Math.abs(desk - moments[0]!.desk)).toBeLessThan(1)

  await page.evaluate(() => scrollTo(0, 0))
  await expect.poll(async () => (await read()).animations).toBe(0)
  const { tentacle } = await read()
  await passFrames(page)
  expect((await read()).tentacle).toBe(tentacle)
})

test('the error page shows who is confused, unless the window is too low', async ({ page }) => {
  await page.goto('/en/no-such-page')
  const mascot = page.locator('main .mascot canvas')
  await expect(mascot).toBeVisible()
  await page.setViewportSize({ width: 900, height: 500 })
  await expect(mascot).toBeHidden()
  await expect(page.getByRole('heading', { name: 'Page not found' })).toBeVisible()
})

test('the mascot of an idle page comes to rest, and moves again when somebody is back', async ({ page }) => {
  await page.clock.install()
  await page.goto('/en/no-such-page')
  const mascot = page.locator('main .mascot canvas')
  await expect(mascot).toBeVisible()
  const moves = async () => {
    const before = await mascot.screenshot()
    await passFrames(page)
    return !before.equals(await mascot.screenshot())
  }
  await expect.poll(moves).toBe(true)
  await page.clock.fastForward('00:11')
  await expect.poll(moves).toBe(false)
  await page.mouse.move(300, 300)
  await expect.poll(moves).toBe(true)
})
