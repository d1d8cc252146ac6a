import { isChangingBrain, isDeletingBrain } from '../../brain/brainMutations'
import {
  applyBrainCreated,
  applyBrainDeleted,
  applyBrainEntryCreated,
  applyBrainEntryDeleted,
  applyBrainEntryEnriched,
  applyBrainEntryUpdated,
  applyBrainLinkDeleted,
  applyBrainUpdated,
  applyConversationBrainLinked,
  applyConversationBrainUnlinked,
} from '../../brain/brainWriters'
import type { IdentityGate } from '../identityGate'
import type { DomainEventOptions } from './bindDomainEvents'

export function bindBrainEvents(gate: IdentityGate, options: DomainEventOptions) {
  const { queryClient, notices } = options

  gate.on('brain:created', ({ brainId: id, ...fields }, uid) => {
    const brain = { id, ...fields, digest: null, status: 'ACTIVE', updatedAt: fields.createdAt }
    void applyBrainCreated(queryClient, uid, brain)
  })
  gate.on('brain:deleted', (brain, uid) => void applyBrainDeleted(queryClient, uid, brain))
  gate.on('brain:updated', (brain, uid) => void applyBrainUpdated(queryClient, uid, brain))
  gate.on('brain:entry_created', (entry, uid) => void applyBrainEntryCreated(queryClient, uid, entry))
  gate.on('brain:entry_enriched', (entry, uid) => applyBrainEntryEnriched(queryClient, uid, entry))
  gate.on('brain:entry_updated', (entry, uid) => applyBrainEntryUpdated(queryClient, uid, entry))
  gate.on('brain:entry_deleted', (entry, uid) => void applyBrainEntryDeleted(queryClient, uid, entry))
  gate.on('brain:link_deleted', (link, uid) => applyBrainLinkDeleted(queryClient, uid, link))
  gate.on('conversation:brain_linked', (link, uid) => applyConversationBrainLinked(queryClient, uid, link))
  gate.on('conversation:brain_unlinked', (link, uid) => {
    applyConversationBrainUnlinked(queryClient, uid, link)
    // The user did it here and needs no notice.
    const isOwn =
      link.reason === 'brain_deleted'
        ? isDeletingBrain(queryClient, link.brainName)
        : isChangingBrain(queryClient, link.conversationId)
    if (!isOwn) notices.onConversationBrainUnlinked(link)
  })
}
