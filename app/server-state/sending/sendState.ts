import { id, listOf, record, text } from '@api/checks'
import type { Message, SendResult } from '@api/records'
import { readonly, shallowReactive, shallowRef } from 'vue'
import { hasSignedOut } from '@/session/state/userDeparture'
import {
  isCanonicalConversationId,
  isProvisionalConversationId,
  rememberAdoption,
  resolveAdoptedConversationId,
} from '../conversations/conversationIds'
import { mergeMessageCopies } from '../messages/mergeMessages'
import { forgetConversationState } from '../removal/forgotten'
import { createOutbox } from './outbox'
import {
  type AcknowledgeResult,
  createMessageSendLifecycle,
  type SendOperation,
  type StoredOperation,
} from './sendLifecycle'
import { storedAttachment } from './sendSnapshot'

export interface ConversationAdoption {
  provisionalConversationId: string
  canonicalConversationId: string
  workspaceId: string
}

/** Local data about an acknowledged message. Holds the message itself until the history contains it. */
export interface AcknowledgedRecord {
  id: string
  conversationId: string
  localMessageId: string | null
  message: Message | null
}

export type AcknowledgedMessages = ReadonlyMap<string, AcknowledgedRecord>

interface Acknowledgement {
  ownerUid: string
  trackingId: string | undefined
  canonicalConversationId: string
  messages?: readonly Message[]
}

type Acknowledged = AcknowledgeResult & {
  /** Set if the message created the conversation. */
  seedWorkspaceId?: string
}

const storedOperation = record({
  localMessageId: id,
  conversationId: id,
  trackingIds: listOf(id),
  snapshot: record({ workspaceId: text, content: text, attachments: listOf(storedAttachment) }),
})

export type MessageSendState = ReturnType<typeof createMessageSendState>

/** State of the current user's sends. */
export function createMessageSendState(lifecycle = createMessageSendLifecycle()) {
  const revision = shallowRef(0)
  const titleOverrides = shallowReactive(new Map<string, string>())
  const acknowledgedMessages = shallowReactive(new Map<string, AcknowledgedRecord>())
  /** Local ids of messages with an open request. */
  const requestsUnderWay = shallowReactive(new Set<string>())
  /** Conversation ids by the tracking id of replaced questions whose new answer hasn't started. */
  const replacementsUnderWay = shallowReactive(new Map<string, string>())
  /** Deleted messages: message id → conversation id. */
  const forgotten = new Map<string, string>()
  let ownerUid: string | null = null

  /** Its response or event comes to this window, which then tells the others. */
  function isBeingSentHere(localMessageId: string) {
    const operation = lifecycle.get(localMessageId)
    return operation?.status === 'PENDING' && !operation.isRestored
  }

  /** Messages that haven't arrived, also from earlier visits and other windows. */
  const outbox = createOutbox<StoredOperation>('chat', {
    needs: storedOperation,
    show(operation) {
      if (!isBeingSentHere(operation.localMessageId)) lifecycle.restore(operation)
    },
    hide(localMessageId) {
      if (isBeingSentHere(localMessageId)) return
      const { conversationId = '', currentTrackingId: trackingId } = lifecycle.get(localMessageId) ?? {}
      // Its conversation has an id if another window has seen it arrive.
      const canonicalConversationId = resolveAdoptedConversationId(conversationId)
      if (ownerUid && canonicalConversationId) acknowledge({ ownerUid, trackingId, canonicalConversationId })
      else remove(localMessageId)
    },
  })

  lifecycle.subscribe(() => {
    revision.value++
    for (const { isRestored: _, retryConfirmationOpen: __, ...operation } of lifecycle.list()) {
      if (operation.status === 'ACKNOWLEDGED') outbox.delete(operation.localMessageId)
      else outbox.put(operation.localMessageId, operation)
    }
  })

  function reset(uid: string | null) {
    const all = [titleOverrides, acknowledgedMessages, requestsUnderWay, replacementsUnderWay, forgotten]
    for (const held of all) held.clear()
    const hasExpired = !uid && ownerUid && !hasSignedOut(ownerUid)
    ownerUid = uid
    // An open request may still tell that its message was refused.
    if (hasExpired) return
    lifecycle.reset()
    outbox.open(uid ?? '')
  }

  /** Deletes a message that hasn't arrived, or has another place. */
  function remove(localMessageId: string) {
    const conversationId = lifecycle.get(localMessageId)?.conversationId
    if (!lifecycle.remove(localMessageId)) return
    outbox.delete(localMessageId)
    // A new conversation is gone with its first message.
    if (isProvisionalConversationId(conversationId)) forgetConversationState(conversationId, false)
  }

  const findOperation = (trackingId: string | undefined) =>
    trackingId ? lifecycle.list().find(({ trackingIds }) => trackingIds.includes(trackingId)) : undefined

  /** Called when the server has created a conversation for a send. */
  function adoptCreatedConversation({ ownerUid: uid, trackingId, canonicalConversationId }: Acknowledgement) {
    const operation = findOperation(trackingId)
    if (uid !== ownerUid || !operation || !isCanonicalConversationId(canonicalConversationId))
      return undefined
    const { conversationId, snapshot } = operation
    if (snapshot.conversationId || !isProvisionalConversationId(conversationId)) return undefined
    return { ...adopt(operation, canonicalConversationId), title: snapshot.title }
  }

  function adopt(
    { conversationId, snapshot }: SendOperation,
    canonicalConversationId: string,
  ): ConversationAdoption {
    titleOverrides.set(canonicalConversationId, snapshot.title)
    rememberAdoption(conversationId, canonicalConversationId)
    return {
      provisionalConversationId: conversationId,
      canonicalConversationId,
      workspaceId: snapshot.workspaceId,
    }
  }

  /** Called when a response or an event confirms a message, whichever comes first. */
  function acknowledge({
    ownerUid: uid,
    trackingId,
    canonicalConversationId,
    messages = [],
  }: Acknowledgement) {
    if (uid !== ownerUid || !trackingId) return undefined
    const operation = findOperation(trackingId)
    // First, since other windows look for the new id as soon as the record is gone.
    if (operation && operation.status !== 'ACKNOWLEDGED' && !operation.snapshot.conversationId)
      adopt(operation, canonicalConversationId)
    const result: Acknowledged | undefined = lifecycle.acknowledge(trackingId, canonicalConversationId)
    if (!result || !operation) return result
    for (const message of messages) {
      if (message.conversationId !== canonicalConversationId || forgotten.has(message.id)) continue
      const known = acknowledgedMessages.get(message.id)
      const localMessageId =
        message.role === 'USER' && result.wasFirstAcknowledgement
          ? result.localMessageId
          : (known?.localMessageId ?? null)
      keep(mergeMessageCopies(known?.message ?? undefined, message), localMessageId)
      if (message.role === 'USER') claim(message, operation)
    }
    if (!operation.snapshot.conversationId) result.seedWorkspaceId = operation.snapshot.workspaceId
    return result
  }

  /** One stored message confirms one sent message, not others with the same words. */
  function claim({ createdAt }: Message, { snapshot: sent }: SendOperation) {
    for (const { localMessageId, status, snapshot } of lifecycle.list()) {
      const isAlike = snapshot.conversationId === sent.conversationId && snapshot.content === sent.content
      if (status !== 'ACKNOWLEDGED' && isAlike && snapshot.after !== null && snapshot.after < createdAt)
        lifecycle.amend(localMessageId, { ...snapshot, after: createdAt })
    }
  }

  function acknowledgeResult({ trackingId, conversation, userMessage, assistantMessage }: SendResult) {
    if (!ownerUid) return undefined
    const messages = assistantMessage ? [userMessage, assistantMessage] : [userMessage]
    return acknowledge({ ownerUid, trackingId, canonicalConversationId: conversation.id, messages })
  }

  function keep(message: Message, localMessageId: string | null) {
    const { id, conversationId } = message
    acknowledgedMessages.set(id, { id, conversationId, localMessageId, message })
  }

  /** A replacing message takes over the row key of the replaced one. */
  function replaceMessageIdentity(message: Message | null, replacedId: string) {
    const replaced = acknowledgedMessages.get(replacedId)
    acknowledgedMessages.delete(replacedId)
    if (!message) return
    if (message.id !== replacedId) forgotten.set(replacedId, message.conversationId)
    const known = acknowledgedMessages.get(message.id)
    const localMessageId = replaced?.localMessageId ?? known?.localMessageId ?? replacedId
    keep(mergeMessageCopies(known?.message ?? undefined, message), localMessageId)
  }

  /** Called when the history contains the messages. Only their row keys are kept. */
  function confirmStored(conversationId: string, messageIds: ReadonlySet<string>) {
    for (const record of acknowledgedMessages.values()) {
      if (record.conversationId !== conversationId || !record.message || !messageIds.has(record.id)) continue
      if (record.localMessageId) acknowledgedMessages.set(record.id, { ...record, message: null })
      else acknowledgedMessages.delete(record.id)
    }
  }

  function forgetMessages(
    conversationId: string,
    messageIds: ReadonlySet<string>,
    { confirmed = true } = {},
  ): AcknowledgedRecord[] {
    if (confirmed) for (const id of messageIds) forgotten.set(id, conversationId)
    const records = [...messageIds].flatMap((id) => acknowledgedMessages.get(id) ?? [])
    const own = records.filter((record) => record.conversationId === conversationId)
    for (const { id } of own) acknowledgedMessages.delete(id)
    return own
  }

  /** For messages deleted by a new turn, which takes over their row keys. */
  function forgetReplacedMessages(conversationId: string, messageIds: ReadonlySet<string>) {
    for (const id of messageIds) forgotten.set(id, conversationId)
    confirmStored(conversationId, messageIds)
  }

  function restoreMessages(records: readonly AcknowledgedRecord[]) {
    for (const record of records) {
      if (!acknowledgedMessages.has(record.id) && !forgotten.has(record.id))
        acknowledgedMessages.set(record.id, record)
    }
  }

  /** Ids of the conversations in which something was sent, also provisional ones. */
  const conversationsIn = (workspaceId: string) =>
    lifecycle
      .list()
      .filter(({ snapshot }) => snapshot.workspaceId === workspaceId)
      .flatMap(({ conversationId, canonicalConversationId: id }) =>
        id ? [conversationId, id] : conversationId,
      )

  function forgetWorkspace(workspaceId: string) {
    const lost = conversationsIn(workspaceId)
    lifecycle.forgetWorkspace(workspaceId)
    for (const conversationId of lost) {
      titleOverrides.delete(conversationId)
      for (const record of acknowledgedMessages.values()) {
        if (record.conversationId === conversationId) acknowledgedMessages.delete(record.id)
      }
      for (const [id, owner] of forgotten) if (owner === conversationId) forgotten.delete(id)
    }
  }

  return {
    lifecycle,
    /** Changes with the lifecycle. Read it before `lifecycle.list()` to track changes. */
    revision: readonly(revision),
    titleOverrides,
    acknowledgedMessages: acknowledgedMessages as AcknowledgedMessages,
    get ownerUid() {
      return ownerUid
    },
    requestsUnderWay,
    replacementsUnderWay,
    setOwner(uid: string | null) {
      if (uid !== ownerUid) reset(uid)
    },
    remove,
    adoptCreatedConversation,
    acknowledge,
    acknowledgeResult,
    replaceMessageIdentity,
    confirmStored,
    forgetMessages,
    forgetReplacedMessages,
    restoreMessages,
    conversationsIn,
    forgetWorkspace,
  }
}
