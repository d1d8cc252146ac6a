import { isChangingBrain, isDeletingBrain } from '../brain/brainMutations'
import {
  applyBrainCreated,
  applyBrainDeleted,
  applyBrainEntryCreated,
  applyBrainEntryDeleted,
  applyBrainLinkDeleted,
  applyBrainUpdated,
  applyConversationBrainUnlinked,
  renameEntry,
} from '../brain/brainWriters'
import type { EventHandlers } from '../realtime/identityGate'
import type { DomainEventOptions } from './bindDomainEvents'

export function brainEvents(options: DomainEventOptions) {
  const { queryClient, notices } = options

  return {
    'brain:created': ({ brainId: id, ...fields }, uid) => {
      const brain = { id, ...fields, digest: null, status: 'ACTIVE', updatedAt: fields.createdAt }
      void applyBrainCreated(queryClient, uid, brain)
    },
    'brain:deleted': (brain, uid) => void applyBrainDeleted(queryClient, uid, brain),
    'brain:updated': (brain, uid) => void applyBrainUpdated(queryClient, uid, brain),
    'brain:entry_created': (entry, uid) => void applyBrainEntryCreated(queryClient, uid, entry),
    'brain:entry_updated': (entry, uid) => renameEntry(queryClient, uid, entry),
    'brain:entry_deleted': (entry, uid) => void applyBrainEntryDeleted(queryClient, uid, entry),
    'brain:link_deleted': (link, uid) => applyBrainLinkDeleted(queryClient, uid, link),
    'conversation:brain_unlinked': (link, uid) => {
      applyConversationBrainUnlinked(queryClient, uid, link.conversationId)
      // The user did it here and needs no notice.
      const isOwn =
        link.reason === 'brain_deleted'
          ? isDeletingBrain(queryClient, link.brainName)
          : isChangingBrain(queryClient, link.conversationId)
      if (!isOwn) notices.onConversationBrainUnlinked(link)
    },
  } satisfies Partial<EventHandlers>
}
