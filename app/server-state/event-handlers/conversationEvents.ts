import { insertConversation } from '../conversations/conversationCopies'
import type { ConversationPages } from '../conversations/conversationPages'
import {
  applyConversationActivity,
  applyConversationHistoryUpdate,
  applyConversationPinChange,
  applyConversationTitleUpdate,
  insertCreatedConversation,
  invalidateConversationLists,
  moveConversationInCache,
} from '../conversations/conversationWriters'
import {
  listLiftedConversation,
  refetchShiftedLists,
  refreshAfterMessageDeletion,
} from '../conversations/listRefresh'
import { findLabConversations } from '../laboratory/labConversations'
import { reconcileTurnReplacement } from '../message-mutations/turnReplacement'
import { removeMessagesAndPersist } from '../messages/messageHistoryWriters'
import { laboratoryKeysOf } from '../query-keys/laboratoryQueryKeys'
import type { EventHandlers } from '../realtime/identityGate'
import { deletedRecordsOf } from '../removal/deletedRecords'
import type { DomainEventOptions } from './bindDomainEvents'

/** Shown until the server generates a title after the first answer. */
const FIRST_TITLE = 'New conversation'

export function conversationEvents(options: DomainEventOptions) {
  const { api, queryClient, messageSends, streams, accessLoss } = options
  const deleted = deletedRecordsOf(queryClient)
  const services = { api, queryClient }

  return {
    'conversation:created': ({ conversation, trackingId }, uid) => {
      if (deleted.conversations.has(conversation.id)) return
      const adoption = messageSends.adoptCreatedConversation({
        ownerUid: uid,
        trackingId,
        canonicalConversationId: conversation.id,
      })
      const title = adoption?.title ?? messageSends.titleOverrides.get(conversation.id) ?? FIRST_TITLE
      const row = { ...conversation, title, fallbackWorkspaceId: adoption?.workspaceId }
      const lab =
        laboratoryKeysOf(adoption?.workspaceId)?.conversations(uid) ??
        findLabConversations(queryClient, uid, conversation.parentId)
      if (lab) {
        // Its provisional row is gone now, and reading the list takes a moment.
        queryClient.setQueryData<ConversationPages>(
          lab,
          (data) => data && insertConversation(data, { ...conversation, title }),
        )
        void queryClient.invalidateQueries({ queryKey: lab })
      } else if (!insertCreatedConversation(queryClient, uid, row))
        void invalidateConversationLists(queryClient, uid)
    },

    'conversation:title_updated': (update, uid) => {
      messageSends.titleOverrides.delete(update.conversationId)
      applyConversationTitleUpdate(queryClient, uid, update)
    },
    'conversation:pin_changed': (change, uid) => {
      applyConversationPinChange(queryClient, uid, change)
      if (change.isPinned) void listLiftedConversation(services, uid, change.conversationId)
      else refetchShiftedLists(queryClient, uid)
    },
    'conversation:activity_updated': (activity, uid) => {
      applyConversationActivity(queryClient, uid, activity)
      void listLiftedConversation(services, uid, activity.conversationId)
    },
    'conversation:parent_changed': (move, uid) => {
      void moveConversationInCache(queryClient, uid, move)
    },
    'conversation:history_updated': (update, uid) => {
      applyConversationHistoryUpdate(queryClient, uid, update)
    },
    'conversation:compaction_finished': ({ conversationId, outcome, history }, uid) => {
      if (outcome === 'completed' && history)
        applyConversationHistoryUpdate(queryClient, uid, { conversationId, history })
    },
    'conversation:removed': ({ conversationId }, uid) => {
      deleted.conversations.add(conversationId)
      void accessLoss.handleConversationAccessLost(uid, conversationId)
    },

    'conversation:messages_deleted': ({ conversationId, deletedMessageIds }, uid) => {
      const messageIds = new Set(deletedMessageIds)
      for (const id of messageIds) deleted.messages.add(id)
      const turn = { kind: 'deleted', conversationId, deletedMessageIds: messageIds } as const
      // The turn replacement removes its old messages itself.
      if (reconcileTurnReplacement(queryClient, uid, turn)) {
        messageSends.forgetReplacedMessages(conversationId, messageIds)
      } else {
        removeMessagesAndPersist(queryClient, uid, { conversationId, messageIds })
        messageSends.forgetMessages(conversationId, messageIds)
      }
      void refreshAfterMessageDeletion(services, uid, conversationId)
      streams.forgetMessages(conversationId, messageIds)
    },
  } satisfies Partial<EventHandlers>
}
