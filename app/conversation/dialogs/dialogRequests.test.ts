import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { rememberAdoption } from '@/server-state/conversations/conversationIds'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { notifyUserDeparture } from '@/session/state/userDeparture'
import { useConversationRenameDialog } from './dialogRequests'

const { setSelectedConversationId } = useSelectedConversation()

test.each([
  ['stays open when its new conversation gets its id', () => setSelectedConversationId('id'), true],
  ['closes when another conversation opens', () => setSelectedConversationId('other'), false],
  ['closes when its page does', () => setSelectedConversationId(null), false],
  ['closes when its person leaves', () => notifyUserDeparture('sara'), false],
])('a dialog %s', async (_, change, isOpen) => {
  rememberAdoption('local-conversation:1', 'id')
  setSelectedConversationId('local-conversation:1')
  await nextTick()
  const dialog = useConversationRenameDialog()
  dialog.open({ conversationId: 'id', title: 'Plans' })
  change()
  await nextTick()
  expect(dialog.isOpen.value).toBe(isOpen)
})
