import { apiOf, fillWorkspace, playMishap, signedInPerson } from './localService'
import { type Browser, button, expect, type Page } from './test'

const PIXEL =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
export const PICTURE = { name: 'plan.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') }

export const field = (page: Page) => page.getByRole('textbox')
export const files = (page: Page) => page.locator('[data-slot=attachment][data-state=ready]')
export const messages = (page: Page) => page.locator('[data-message-id]')
export const row = (page: Page, title: string) =>
  page.locator('[data-conversation-id]').filter({ has: page.getByText(title, { exact: true }) })
export const queue = (page: Page) => page.getByRole('list', { name: 'Queued messages' }).getByRole('listitem')
export const keptTexts = (page: Page) =>
  page.getByRole('region', { name: 'Kept texts' }).getByRole('listitem')
export const newChat = (page: Page) => button(page, 'New chat').click()

/** All drafts that this browser keeps, as text. */
export const storedDrafts = (page: Page) =>
  page.evaluate(() =>
    Object.entries(localStorage)
      .filter(([key]) => /^ombrix:unsent:[^:]+:text:/.test(key))
      .join(),
  )

export async function openNewChat(page: Page, locale = 'en') {
  const person = await signedInPerson(page)
  await page.goto(`/${locale}/chat`)
  await expect(field(page)).toBeFocused()
  return person
}

/** A conversation, by default with one question and its answer, open in the page. */
export async function openConversation(page: Page, size = { conversations: 2, messages: 2 }) {
  const person = await signedInPerson(page)
  const place = await fillWorkspace({ uid: person.uid, ...size })
  await page.goto(`/en/chat/${place.conversationId}`)
  await expect(messages(page).last()).toBeVisible()
  await expect(field(page)).toBeFocused()
  return { ...person, ...place, api: apiOf(page) }
}

/** A conversation in somebody else's workspace, which the page's person has joined. */
export async function openSharedConversation(page: Page, browser: Browser) {
  const member = await signedInPerson(page)
  const other = await (await browser.newContext()).newPage()
  await signedInPerson(other, 'Omid')
  const [api, owner] = [apiOf(page), apiOf(other)]
  const { id: workspaceId } = await owner.createWorkspace({ workspaceName: 'Shared' })
  await owner.issueInvitation({ email: member.email, workspaceId })
  const [invitation] = await api.getMyInvitations()
  await api.acceptInvitation({ token: invitation!.token })
  const ask = { workspaceId, conversationId: null, folderId: null, askFrom: 'AUTO', trackingId: 'first' }
  const { conversation } = await owner.createMessageAskingAI({ ...ask, content: 'Our plans' })
  await page.goto(`/en/chat/${conversation.id}`)
  await expect(messages(page).first()).toContainText('Our plans')
  await expect(field(page)).toBeFocused()
  return {
    ...member,
    owner,
    workspaceId,
    conversationId: conversation.id,
    async removeMember() {
      const { members } = await owner.getWorkspaceById(workspaceId)
      const memberIds = members.filter(({ userId }) => userId === member.uid).map(({ id }) => id)
      await owner.removeWorkspaceMembers(workspaceId, { memberIds })
    },
  }
}

export async function ask(page: Page, text: string) {
  await field(page).fill(text)
  await field(page).press('Enter')
}

/** Asks a question that the service refuses. */
export async function askInVain(page: Page, { email }: { email: string }, text: string) {
  const refuse = { status: 422, code: 'MODEL_TEMPORARILY_UNAVAILABLE' }
  await playMishap({ operation: 'createMessageAskingAI', email, refuse })
  await ask(page, text)
  await expect(messages(page).getByRole('alert')).toBeVisible()
}

export async function attachPicture(page: Page) {
  await page.locator('input[type=file]').setInputFiles(PICTURE)
  await expect(files(page)).toHaveCount(1)
}

/** Simulates dragging, dropping or pasting texts by their formats, and files, from another program. */
export const bring = (
  page: Page,
  kind: 'dragover' | 'drop' | 'paste',
  texts: Record<string, string>,
  files: string[] = [],
) =>
  field(page).evaluate(
    (element, [type, formats, names]) => {
      const data = new DataTransfer()
      for (const [format, text] of Object.entries(formats)) data.setData(format, text)
      for (const name of names) data.items.add(new File(['%PDF'], name, { type: 'application/pdf' }))
      const { x: clientX, y: clientY } = element.querySelector('p')!.getBoundingClientRect()
      const options = { bubbles: true, cancelable: true }
      element.dispatchEvent(
        type === 'paste'
          ? new ClipboardEvent(type, { ...options, clipboardData: data })
          : new DragEvent(type, { ...options, dataTransfer: data, clientX, clientY }),
      )
    },
    [kind, texts, files] as const,
  )

export async function pickModel(page: Page, name: string) {
  await button(page, /^Choose a model/).click()
  await button(page, name).click()
}
