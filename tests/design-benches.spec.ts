import { WITH_MOTION } from './motion'
import { button, expect, type Page, test } from './test'

const card = (page: Page, name: string) => page.getByRole('article', { name, exact: true })
const region = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const runningAnimations = (page: Page) =>
  page.getByRole('main').evaluate((main) => main.getAnimations({ subtree: true }).length)

test.describe('with motion', () => {
  test.use(WITH_MOTION)

  test('Brain faces follow keys and rerolls, glow outside their mask and ease out of a wobble', async ({
    page,
  }) => {
    await page.goto('/en/playground/brain-face?v=NODE-HUB')
    const lineup = region(page, 'Lineup').locator('.brain-face')
    await expect(button(page, 'Circle')).toBeDisabled()
    await page.keyboard.press('3')
    await expect(page).toHaveURL(/v=node-constellation/)

    const web = lineup.first().locator('.brain-face-nodes')
    const firstWeb = await web.getAttribute('style')
    await button(page, 'Reroll all').click()
    await expect(web).not.toHaveAttribute('style', firstWeb!)

    await region(page, 'Designs').getByRole('button', { name: 'Brain lobes' }).click()
    await lineup.first().hover()
    await expect(lineup.first()).toHaveCSS('filter', /drop-shadow/)
    await expect(lineup.first()).toHaveCSS('mask-image', 'none')

    await page.keyboard.press('ArrowLeft')
    await expect(button(page, 'Circle')).toBeEnabled()
    const corners = await lineup.nth(1).evaluate(async (tile) => {
      const read = () => getComputedStyle(tile).borderRadius
      const rendered = () => Promise.resolve()
      tile.dispatchEvent(new PointerEvent('pointerenter'))
      await rendered()
      for (const animation of tile.getAnimations()) animation.currentTime = 1500
      const morphing = read()
      tile.dispatchEvent(new PointerEvent('pointerleave'))
      await rendered()
      return { morphing, afterLeaving: read() }
    })
    expect(corners.morphing).toContain('%')
    expect(corners.afterLeaving).toBe(corners.morphing)
    await expect(lineup.nth(1)).toHaveCSS('border-radius', '32px')
  })

  test('sliders celebrate once at their maximum, and rest under reduced motion', async ({ page }) => {
    const bursts: { particleCount: number; origin: { x: number } }[] = []
    await page.exposeFunction('noteBurst', (options: (typeof bursts)[number]) => bursts.push(options))
    // Confetti is drawn by a worker, which gets each burst's options in a message.
    await page.addInitScript(`{
      const post = Worker.prototype.postMessage
      Worker.prototype.postMessage = function (message, ...rest) {
        if (message.options) noteBurst(message.options)
        post.call(this, message, ...rest)
      }
    }`)
    await page.goto('/en/playground/slider')

    for (const [name, count] of [
      ['Aurora', 70],
      ['Nova', 80],
    ] as const) {
      const maxIt = card(page, name).getByRole('button', { name: 'Max it' })
      await maxIt.dblclick()
      await expect.poll(() => bursts.at(-1)?.particleCount).toBe(count)
      const thumb = (await card(page, name).getByRole('slider').boundingBox())!
      expect(bursts.at(-1)!.origin.x * page.viewportSize()!.width).toBeCloseTo(thumb.x + thumb.width / 2, -1)
    }
    expect(bursts).toHaveLength(2)

    const comet = card(page, 'Comet')
    await comet.getByRole('slider').press('End')
    await expect(comet.locator('.cm-star')).toHaveCount(16)
    await page.keyboard.press('ArrowLeft')
    await expect(comet).toContainText('Value: 99')
    await expect(comet.locator('.cm-star')).toHaveCount(0)

    await comet.getByRole('slider').hover()
    await page.mouse.down()
    await page.mouse.move(0, 0, { steps: 8 })
    await expect(comet.locator('.is-dragging')).toContainText('On the pad')
    await comet.dispatchEvent('pointercancel')
    await expect(comet.locator('.is-dragging')).toHaveCount(0)
    await page.mouse.up()

    await page.emulateMedia({ reducedMotion: 'reduce' })
    for (const maxIt of await button(page, 'Max it').all()) await maxIt.click()
    await expect.poll(() => runningAnimations(page)).toBe(0)
  })
})

test('loaders take the knobs, fill the slots, and move only where motion is welcome', async ({ page }) => {
  await page.goto('/en/playground/logo-loader')
  await expect(page.locator('.logo-loader')).toHaveCount(83)
  await button(page, '0.75×').click()
  await page.getByLabel('comet routes').check()
  await expect(page.locator('[data-slot=comet-routes]')).toHaveCount(1)
  const comets = card(page, 'Twin Comets').locator('svg').first()
  await expect(comets).toHaveCSS('--dur', '2667ms')
  await expect(comets.locator('.comet-glow').last()).toHaveAttribute('style', /-1547ms/)
  const ids = await page.locator('.logo-loader [id]').evaluateAll((all) => all.map(({ id }) => id))
  expect(new Set(ids).size).toBe(ids.length)

  await expect.poll(() => runningAnimations(page)).toBe(0)
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  const stillParts = () =>
    page
      .locator('.logo-loader [class]')
      .evaluateAll((parts) => parts.filter((part) => !part.getAnimations().length).length)
  await expect.poll(stillParts).toBe(0)
  await page.emulateMedia({ reducedMotion: 'reduce' })

  await page.getByRole('link', { name: 'Jelly loaders' }).click()
  await button(page, 'Sway').click()
  await expect(page.locator('.jelly-loader')).toHaveCount(52)
  await expect(page.locator('.jelly-loader .sway')).toHaveCount(8)
  const mark = card(page, 'Sway').locator('path').first()
  const withFace = await mark.getAttribute('d')
  await page.getByRole('checkbox', { name: 'face' }).uncheck()
  await expect(mark).not.toHaveAttribute('d', withFace!)
})

test('avatars redraw once a frame, and pins narrow a style until another is browsed', async ({ page }) => {
  await page.goto('/en/playground/jelly-avatars')
  const avatar = card(page, 'Critters').getByRole('img').first()
  const original = await avatar.getAttribute('src')

  await avatar.scrollIntoViewIfNeeded()
  await button(page, 'horizontal').click()
  await expect(avatar).not.toHaveAttribute('src', original!)

  const redraws = await avatar.evaluate(async (image) => {
    let count = 0
    new MutationObserver((changes) => {
      count += changes.length
    }).observe(image, { attributeFilter: ['src'] })
    const knob = document.querySelector<HTMLInputElement>('input[type=range]')!
    for (let step = 0; step < 5; step++) {
      knob.stepUp()
      knob.dispatchEvent(new Event('input'))
      await Promise.resolve()
    }
    while (count === 0) await new Promise(requestAnimationFrame)
    return count
  })
  expect(redraws).toBe(1)
  await button(page, 'reset transforms').click()
  await expect(avatar).toHaveAttribute('src', original!)

  const farTile = region(page, 'mouth').locator('img').first()
  const beforeFlip = await farTile.getAttribute('src')
  await button(page, 'vertical').click()
  await farTile.scrollIntoViewIfNeeded()
  await expect(farTile).not.toHaveAttribute('src', beforeFlip!)

  const code = region(page, 'Pinned options')
  await region(page, 'body').getByRole('button', { name: 'keep jelly set' }).click()
  await region(page, 'eyes').getByRole('button', { name: 'wink' }).click()
  await expect(code).toContainText(
    "bodyVariant: ['bell', 'dome', 'blob', 'round', 'squat'], eyesVariant: ['wink'] }",
  )
  await region(page, 'eyes').getByRole('button', { name: 'wink' }).click()
  await expect(code).not.toContainText('eyes')

  await button(page, 'Thumbs').click()
  await expect(region(page, 'Parts')).toContainText('4 components · 15 variants · 4 colors')
  await expect(code).toBeHidden()
})
