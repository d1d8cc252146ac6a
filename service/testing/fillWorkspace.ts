import { addConversation } from '../conversations'
import { addMessage } from '../messages'
import type { Store } from '../store'

/** As many conversations as measurements need; the newest holds all the messages. */
export function fillWorkspace(
  store: Store,
  { uid, conversations, messages }: { uid: string; conversations: number; messages: number },
) {
  const workspaceId = store.one<{ id: string }>('SELECT id FROM workspaces WHERE ownerId = ?', uid)!.id
  return store.transaction(() => {
    let conversationId = ''
    for (let index = conversations; index > 0; index--) {
      const updatedAt = new Date(Date.now() - index * 3_600_000).toISOString()
      const place = { workspaceId, parentId: workspaceId, ownerId: uid, createdAt: updatedAt, updatedAt }
      conversationId = addConversation(store, { title: `Conversation ${index}`, ...place }).id
    }
    for (let index = 1; index <= messages; index++) {
      const content = `Message ${index}. ${'A few more words so that heights differ. '.repeat(index % 7)}`
      if (index % 2)
        addMessage(store, { role: 'USER', conversationId, content, userId: uid, askFrom: 'AUTO' })
      else addMessage(store, { role: 'ASSISTANT', conversationId, content, modelName: 'AUTO', replyTo: null })
    }
    return { workspaceId, conversationId }
  })
}
