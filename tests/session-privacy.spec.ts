import { addColleague, apiOf, fillWorkspace, holdBack, signedInPerson, signInQuietly } from './localService'
import { serviceUrl, signIn, signOut, signUp } from './people'
import { expect, type Page, test } from './test'
import { field, storedDrafts } from './writing'

/** Everything that this browser keeps, as one text. */
const leftBehind = (page: Page) =>
  page.evaluate(async () => {
    // Lesson progress is kept by user id, so that nobody gets the tour again after signing out.
    const { 'ombrix:onboarding': _, ...stored } = { ...localStorage }
    const texts = [JSON.stringify(stored), JSON.stringify({ ...sessionStorage })]
    for (const { name } of await indexedDB.databases()) {
      const database = await new Promise<IDBDatabase>((resolve, reject) => {
        const opening = indexedDB.open(name!)
        opening.onsuccess = () => resolve(opening.result)
        opening.onerror = () => reject(opening.error)
      })
      for (const store of database.objectStoreNames) {
        const entries = database.transaction(store).objectStore(store).getAll()
        texts.push(
          await new Promise((resolve) => {
            entries.onsuccess = () => resolve(JSON.stringify(entries.result))
          }),
        )
      }
      database.close()
    }
    return texts.join('\n')
  })

test('the next person on this browser finds nothing of the one before', async ({ page }) => {
  const first = await signUp(page)
  const uid = await page.evaluate(() => localStorage.getItem('ombrix:last-confirmed-uid')!)
  await page.goto('/chat/first-persons-conversation')
  await expect(page).toHaveURL(/\/chat$/)
  await page.evaluate(() => localStorage.setItem('chatPreferredWidth', 'wide'))
  await field(page).fill('A secret')
  await expect.poll(() => storedDrafts(page)).toContain('A secret')
  await signOut(page, { unsent: 1 })

  const second = await signUp(page)
  await page.goto('/chat')
  await expect(page).toHaveURL(/\/chat$/)
  const traces = await leftBehind(page)
  for (const trace of [uid, first.email, 'first-persons-conversation', 'A secret', '"wide"'])
    expect(traces).not.toContain(trace)

  // The same without a sign-out: the session ends while the browser is closed.
  await page.context().clearCookies({ name: /zorvan/ })
  await page.goto('/auth/sign-in')
  await signIn(page, first)
  await expect(page).toHaveURL(/\/chat$/)
  expect(await leftBehind(page)).not.toContain(second.email)
})

test('an expired session keeps the choices of its person, but not for somebody else', async ({ page }) => {
  const person = await signUp(page)
  await page.goto('/chat')
  await expect(page).toHaveURL(/\/chat$/)
  const choose = () =>
    page.evaluate(() => {
      localStorage.setItem('hidePersonalInfo', 'true')
      localStorage.setItem('ombrix:selected-workspace', 'the-second-one')
    })
  const choices = () =>
    page.evaluate(() => ['hidePersonalInfo', 'ombrix:selected-workspace'].map((key) => localStorage[key]))
  await choose()
  const expire = () =>
    expect(async () => {
      // A response that is still on its way sets them again.
      await page.context().clearCookies({ name: /zorvan/ })
      await page.goto('/chat')
      await expect(page).toHaveURL(/\/auth\/sign-in/, { timeout: 3000 })
    }).toPass()

  await expire()
  await signIn(page, person)
  await expect(page).toHaveURL(/\/chat$/)
  expect(await choices()).toEqual(['true', 'the-second-one'])

  await expire()
  await signUp(page)
  expect(await choices()).not.toContain('true')
  expect(await choices()).not.toContain('the-second-one')
})

test('a tab that has not heard of a change of account turns to the new person instead of acting as them', async ({
  page,
}) => {
  const first = await signedInPerson(page, 'Sara')
  const next = await addColleague(first, 'Omid')
  const filled = await fillWorkspace({ uid: first.uid, conversations: 1, messages: 2 })
  const profile = page.getByRole('region', { name: 'Profile' })
  await page.goto(`/en/chat/${filled.conversationId}`)
  await expect(profile).toContainText('Sara')
  const cookies = await page.context().cookies()
  const cookie = cookies.map(({ name, value }) => `${name}=${value}`).join('; ')
  const headers = { cookie, origin: new URL(page.url()).origin, 'content-type': 'application/json' }
  // Typed before the tab can hear of the change.
  await page.locator('.composer-text').fill('Who asks this?')
  // In this order, the tab never finds itself signed out.
  await signInQuietly(page, next)
  await fetch(serviceUrl('/auth/sign-out'), { method: 'POST', headers, body: '{}' })

  await page.keyboard.press('Enter')
  await expect(profile).toContainText('Omid')
  await expect(page).toHaveURL(/\/chat$/)
  const history = await apiOf(page).getMessages(filled.workspaceId, filled.conversationId, { limit: 30 })
  expect(JSON.stringify(history)).not.toContain('Who asks this?')
})

test('what is on its way at a sign-out does not go out as the next person', async ({ page }) => {
  test.slow()
  const first = await signedInPerson(page)
  const next = await addColleague(first)
  const favorites = serviceUrl('/me/favorite-models')
  const openGallery = () => page.locator('#model-selector').getByRole('button').click()
  const heart = (model: string) => page.getByRole('button', { name: `Favourite: ${model}`, exact: true })
  await page.goto('/en/chat')
  const listed = page.waitForResponse(favorites)
  await openGallery()
  await listed

  const release = [await holdBack(page, '/messages/ask'), await holdBack(page, '/me/favorite-models')]
  await heart('Alder 4').click()
  await heart('Birch 2.5').click()
  await page.keyboard.press('Escape')
  await page.getByRole('textbox').fill('Who wrote this?')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/local-conversation/)
  await signOut(page, { unsent: 1 })
  await signIn(page, next)
  await expect(page).toHaveURL(/\/chat$/)
  for (const letGo of release) letGo()

  // Favourites are saved one after the other, so the others would have been before this one.
  const saved = page.waitForResponse(
    (response) => response.url() === favorites && response.request().method() === 'PUT' && response.ok(),
  )
  await openGallery()
  await heart('Cedar Pro').click()
  await saved
  const api = apiOf(page)
  const { models } = await api.getCurrentUserFavoriteModels()
  expect(models).toHaveLength(1)
  for (const { id } of await api.getAllWorkspaces()) {
    const { conversations } = await api.getConversationsForSidebar(id, { page: 1, limit: 30 })
    expect(conversations).toEqual([])
  }
})

test('a page that Back brings to life belongs to whoever is signed in by then', async ({ page, context }) => {
  const first = await signedInPerson(page)
  const next = await addColleague(first)
  const profile = page.getByRole('region', { name: 'Profile' })
  await page.goto('/en/chat')
  await expect(profile).toContainText(first.name)
  await page.locator('#model-selector').getByRole('button').click()
  const heart = page.getByRole('button', { name: 'Favourite: Alder 4', exact: true })
  await expect(heart).toBeVisible()

  // While it is kept, it hears nothing of other tabs.
  const letItHear = await holdBack(page, '/auth/get-session*')
  const other = await context.newPage()
  await other.goto('/en/chat')
  await signOut(other)
  await signIn(other, next)
  await expect(other).toHaveURL(/\/chat$/)

  await heart.click()
  await page.evaluate(() => {
    window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
  })
  await expect(profile).toBeHidden()
  letItHear()
  await expect(profile).toContainText(next.name)
  await expect(apiOf(page).getCurrentUserFavoriteModels()).rejects.toMatchObject({ status: 404 })
})

test('a tab that showed another site while the person changed keeps nothing of the one before', async ({
  page,
  context,
}) => {
  const first = await signedInPerson(page)
  const next = await addColleague(first)
  await page.goto('/en/chat?x=first-persons-page')
  await expect(page.getByRole('region', { name: 'Profile' })).toContainText(first.name)
  await page.evaluate(() => sessionStorage.setItem('ombrix:selected-workspace', 'first-persons-workspace'))
  await page.goto('about:blank')
  const other = await context.newPage()
  await other.goto('/en/chat')
  await signOut(other)
  await signIn(other, next)
  await expect(other).toHaveURL(/\/chat$/)
  await page.goto('/en/chat')
  await expect(page.getByRole('region', { name: 'Profile' })).toContainText(next.name)
  expect(await leftBehind(page)).not.toContain('first-persons-')
})
