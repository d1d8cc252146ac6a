import { WITH_MOTION } from './motion'
import { expect, type Page, test } from './test'

test.use(WITH_MOTION)

const gallery = (page: Page) => page.getByRole('list').first().locator('.dmx')

/** How many frames scripts asked for within a second. */
async function framesAskedFor(page: Page) {
  return page.evaluate(async () => {
    const ask = window.requestAnimationFrame
    let asked = 0
    window.requestAnimationFrame = (callback) => {
      asked++
      return ask(callback)
    }
    await new Promise((done) => setTimeout(done, 1000))
    window.requestAnimationFrame = ask
    return asked
  })
}

test('loaders move without a component rendering, and stop out of sight and when removed', async ({
  page,
}) => {
  await page.goto('/en/playground/dot-matrix')
  const radar = gallery(page).nth(32)
  await radar.scrollIntoViewIfNeeded()
  await expect(radar).not.toHaveClass(/unseen/)

  const rendered = await page.evaluate(async () => {
    // A component that renders gets a new tree.
    type Node = { component?: { subTree: Node }; children?: unknown; el: unknown }
    const trees = (node: Node): Node[] => [
      ...(node.component ? [node.component.subTree, ...trees(node.component.subTree)] : []),
      ...(Array.isArray(node.children) ? node.children.flatMap((child) => trees(child as Node)) : []),
    ]
    const root = (document.querySelector('#zorvan') as unknown as { _vnode: Node })._vnode
    const pictures = new Set<string>()
    // Only the loaders' own components: avatars and overlays are still arriving.
    const before = trees(root).filter(({ el }) => el instanceof Element && el.closest('.dmx'))
    for (let frame = 0; frame < 60; frame++) {
      await new Promise(requestAnimationFrame)
      pictures.add(
        [...document.querySelectorAll<HTMLElement>('.dmx:not(.dmx-unseen) .dmx-dot')]
          .map((dot) => dot.style.cssText)
          .join(),
      )
    }
    const after = new Set(trees(root))
    return {
      components: before.length,
      again: before.filter((tree) => !after.has(tree)).length,
      pictures: pictures.size,
    }
  })
  expect(rendered.components).toBeGreaterThan(250)
  expect(rendered.again).toBe(0)
  expect(rendered.pictures).toBeGreaterThan(20)

  await page.getByRole('heading', { name: 'Dot matrix loaders' }).scrollIntoViewIfNeeded()
  await expect(radar).toHaveClass(/unseen/)
  await expect.poll(() => framesAskedFor(page)).toBe(0)

  await radar.scrollIntoViewIfNeeded()
  await expect.poll(() => framesAskedFor(page)).toBeGreaterThan(5)
  await page.getByRole('link', { name: 'Focusable image' }).click()
  await expect(radar).toBeHidden()
  await expect.poll(() => framesAskedFor(page)).toBe(0)
})

test('a filmed loader shows one whole step after the other', async ({ page }) => {
  await page.goto('/en/playground/dot-matrix')
  const loader = page.getByRole('listitem').filter({ hasText: 'Infinity Run' }).locator('.dmx').first()
  await loader.scrollIntoViewIfNeeded()
  const pictureAt = async (share: number) => {
    await loader.locator('.dmx-film').evaluate((film, share) => {
      const animation = film.getAnimations()[0]!
      animation.pause()
      animation.currentTime = share * Number(animation.effect!.getTiming().duration)
    }, share)
    return loader.screenshot()
  }
  const step = await pictureAt(10.1 / 48)
  expect(step.equals(await pictureAt(10.9 / 48))).toBe(true)
  expect(step.equals(await pictureAt(11.1 / 48))).toBe(false)
})

test('loaders rest for people who want less motion', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto('/en/playground/dot-matrix')
  await expect(gallery(page).first().locator('i').first()).toHaveCSS('background-color', / 0\.88\)$/)
  await gallery(page).nth(32).scrollIntoViewIfNeeded()
  await expect(gallery(page).nth(32)).not.toHaveClass(/unseen/)
  await expect.poll(() => framesAskedFor(page)).toBe(0)
  expect(
    await page.evaluate(() => document.getAnimations().filter((one) => one.playState === 'running').length),
  ).toBe(0)

  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await expect.poll(() => framesAskedFor(page)).toBeGreaterThan(5)
})
