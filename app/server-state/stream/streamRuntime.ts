import { isNonEmptyText } from '@api/checks'
import type { StreamPart } from '@api/content'
import type { StreamChunkEvent, StreamEndedEvent, StreamErrorEvent } from '@api/events'
import { shallowReactive, shallowRef, toRaw } from 'vue'
import { isCanonicalConversationId } from '../conversations/conversationIds'
import type { ChatMessage, ReasoningOverlayEntry, StreamError } from '../messages/chatMessage'
import { mergeContentParts } from '../messages/mergeContentParts'
import { validateStreamPart } from '../realtime/eventValidators'
import { presentAnswer } from './presentAnswer'
import { deltaText, joinTextDeltas, normaliseStreamBuffer } from './streamParts'

/** The live answer of one assistant message. */
export interface StreamEntry {
  conversationId: string
  /** Ascending by `seq`, one part each. */
  parts: StreamPart[]
  text: string
  phase: 'streaming' | 'ended' | 'error'
  /** True if the parts are the server's final list. */
  authoritative: boolean
  /** The last part before which others were missed, until the history has been read. */
  gapAt?: number
  revision: number
}

export type StreamRuntimeEvent =
  | ({ kind: 'chunk'; isFollowed?: boolean } & StreamChunkEvent)
  | ({ kind: 'ended' } & StreamEndedEvent)
  | ({ kind: 'error' } & StreamErrorEvent)

export interface QuiesceResult {
  settlementCandidates: Set<string>
  /** True if the IDLE status is about an earlier answer. */
  hasNewerGeneration: boolean
}

export interface ReasoningOverlayRecord {
  conversationId: string
  overlay: readonly ReasoningOverlayEntry[]
}

export interface StreamRuntimeOptions {
  maxEntries?: number
  /** Extracts the reasoning, which is streamed but not stored. */
  extractReasoning: (parts: StreamPart[]) => readonly ReasoningOverlayEntry[]
}

interface Presented {
  live?: StreamEntry
  kept?: ReasoningOverlayRecord
  error: StreamError | null
  result: ChatMessage
}

export type ConversationStreamRuntime = ReturnType<typeof createConversationStreamRuntime>

const STREAM_RUNTIME_MAX_ENTRIES = 128

/** Holds the live answers of the current user. */
export function createConversationStreamRuntime({ maxEntries = 0, extractReasoning }: StreamRuntimeOptions) {
  const limit = Number.isInteger(maxEntries) && maxEntries > 0 ? maxEntries : STREAM_RUNTIME_MAX_ENTRIES
  const entries = new Map<string, StreamEntry>()
  const overlays = new Map<string, ReasoningOverlayRecord>()
  const errors = shallowReactive(new Map<string, StreamError>())
  const errorOwners = new Map<string, string>()
  const activeMarks = new Map<string, { revision: number; questionId?: string }>()
  const changes = shallowRef(0)
  /** Part lists in use by components. They are copied before a part is added. */
  const shown = new WeakSet<StreamPart[]>()
  const presented = new WeakMap<ChatMessage, Presented>()
  let revision = 0
  let ownerUid: string | null = null

  function put<Value>(map: Map<string, Value>, key: string, value: Value) {
    map.delete(key)
    map.set(key, value)
    for (const oldest of map.keys()) {
      if (map.size <= limit) break
      map.delete(oldest)
      if ((map as Map<string, unknown>) === errors) errorOwners.delete(oldest)
    }
  }

  function write(messageId: string, entry: Omit<StreamEntry, 'revision'>) {
    overlays.delete(messageId)
    put(entries, messageId, { ...entry, revision: ++revision })
    changes.value++
  }

  function consume(event: StreamRuntimeEvent) {
    const { conversationId, aiMessageId } = event
    if (!isCanonicalConversationId(conversationId) || !isNonEmptyText(aiMessageId)) return
    const held = entries.get(aiMessageId)
    const existing = held?.conversationId === conversationId ? held : undefined

    if (event.kind === 'chunk') {
      const part = validateStreamPart(event.part)
      if (!part || (existing && existing.phase !== 'streaming')) return
      const next = (existing?.parts.at(-1)?.seq ?? -1) + 1
      write(aiMessageId, {
        conversationId,
        ...addPart(existing, part),
        phase: 'streaming',
        authoritative: false,
        gapAt: part.seq > next && !event.isFollowed ? part.seq : existing?.gapAt,
      })
    } else if (event.kind === 'ended') {
      if (!Array.isArray(event.buffer)) return
      const parts = normaliseStreamBuffer(event.buffer)
      const phase = errorOwners.get(aiMessageId) === conversationId ? 'error' : 'ended'
      write(aiMessageId, { conversationId, parts, text: joinTextDeltas(parts), phase, authoritative: true })
    } else {
      const { message, httpStatus } = event
      if (!isNonEmptyText(message) || !Number.isFinite(httpStatus)) return
      keepError(conversationId, aiMessageId, { message, httpStatus })
      const { parts = [], text = '', authoritative = false } = existing ?? {}
      write(aiMessageId, { conversationId, parts, text, phase: 'error', authoritative })
    }
  }

  function addPart(existing: StreamEntry | undefined, part: StreamPart): Pick<StreamEntry, 'parts' | 'text'> {
    if (!existing) return { parts: [part], text: deltaText(part) }
    const last = existing.parts.at(-1)?.seq ?? -1
    if (part.seq <= last) {
      const parts = mergeContentParts(existing.parts, [part]) ?? []
      return { parts, text: joinTextDeltas(parts) }
    }
    const parts = shown.has(existing.parts) ? existing.parts.slice() : existing.parts
    parts.push(part)
    return { parts, text: existing.text + deltaText(part) }
  }

  /** An IDLE status for the latest question is never stale. */
  function quiesceForIdle(conversationId: string, questionId?: string): QuiesceResult {
    const active = activeMarks.get(conversationId)
    const isLatest = !!questionId && questionId === active?.questionId
    const own = [...entries].filter(([, entry]) => entry.conversationId === conversationId)
    const finished = own.filter(([, { phase }]) => phase !== 'streaming').map(([, entry]) => entry.revision)
    const newestFinished = finished.length && !isLatest ? Math.max(...finished) : Number.POSITIVE_INFINITY
    const isNewer = (mark: number | undefined) => mark !== undefined && mark > newestFinished
    const hasNewerGeneration = own.some(([, entry]) => isNewer(entry.revision)) || isNewer(active?.revision)
    activeMarks.delete(conversationId)
    const candidates = own.filter(([, entry]) => !isNewer(entry.revision))
    for (const [messageId, entry] of candidates) {
      if (entry.phase === 'streaming') write(messageId, { ...entry, phase: 'ended', gapAt: undefined })
    }
    return { settlementCandidates: new Set(candidates.map(([messageId]) => messageId)), hasNewerGeneration }
  }

  /** Called when the history contains the answers. Only their reasoning is kept. */
  function settleMessages(conversationId: string, messageIds: Iterable<string>) {
    for (const messageId of messageIds) {
      const entry = entries.get(messageId)
      if (entry?.conversationId !== conversationId) continue
      const overlay = extractReasoning(entry.parts)
      if (overlay.length) put(overlays, messageId, { conversationId, overlay })
      entries.delete(messageId)
      changes.value++
    }
  }

  function forgetMessages(conversationId: string, messageIds: Iterable<string>) {
    for (const messageId of messageIds) {
      if (entries.get(messageId)?.conversationId === conversationId) entries.delete(messageId)
      if (overlays.get(messageId)?.conversationId === conversationId) overlays.delete(messageId)
      if (errorOwners.get(messageId) === conversationId) forgetError(messageId)
    }
    changes.value++
  }

  /** Hides an answer that is being regenerated. Returns a function that restores its reasoning and error. */
  function setAside(conversationId: string, messageId: string): () => void {
    const owner = ownerUid
    settleMessages(conversationId, [messageId])
    const overlay = ofConversation(overlays.get(messageId), conversationId)
    const error = errorOwners.get(messageId) === conversationId && toRaw(errors).get(messageId)
    forgetMessages(conversationId, [messageId])
    return () => {
      if (ownerUid !== owner) return
      if (overlay) put(overlays, messageId, overlay)
      if (error) keepError(conversationId, messageId, error)
      changes.value++
    }
  }

  function forgetConversations(conversationIds: ReadonlySet<string>) {
    for (const map of [entries, overlays]) {
      for (const [messageId, { conversationId }] of map)
        if (conversationIds.has(conversationId)) map.delete(messageId)
    }
    for (const [messageId, owner] of errorOwners) if (conversationIds.has(owner)) forgetError(messageId)
    for (const conversationId of conversationIds) activeMarks.delete(conversationId)
    changes.value++
  }

  function keepError(conversationId: string, messageId: string, error: StreamError) {
    put(errors, messageId, error)
    errorOwners.set(messageId, conversationId)
  }

  function forgetError(messageId: string) {
    errors.delete(messageId)
    errorOwners.delete(messageId)
  }

  function reset(owner: string | null = ownerUid) {
    for (const held of [entries, overlays, errors, errorOwners, activeMarks]) held.clear()
    ownerUid = owner
    changes.value++
  }

  /** Merges live answers into the messages. Unchanged messages stay the same objects. */
  function present(messages: readonly ChatMessage[]): ChatMessage[] {
    void changes.value
    return messages.map((message) => {
      if (message.role !== 'ASSISTANT') return message
      const { id, conversationId } = message
      const live = ofConversation(entries.get(id), conversationId)
      const kept = ofConversation(overlays.get(id), conversationId)
      const error = errorOwners.get(id) === conversationId ? (toRaw(errors).get(id) ?? null) : null
      const last = presented.get(message)
      if (last && last.live === live && last.kept === kept && last.error === error) return last.result
      if (live) shown.add(live.parts)
      const reasoning = live && message.status !== 'PENDING' ? extractReasoning(live.parts) : []
      const overlay = reasoning.length ? reasoning : kept?.overlay
      const result = presentAnswer(message, { live, error, overlay })
      presented.set(message, { live, kept, error, result })
      return result
    })
  }

  return {
    get ownerUid() {
      return ownerUid
    },
    errors: errors as ReadonlyMap<string, StreamError>,
    setOwner(uid: string | null) {
      if (uid !== ownerUid) reset(uid)
    },
    reset,
    markActive(conversationId: string, askedId?: string) {
      if (!isCanonicalConversationId(conversationId)) return
      const questionId = askedId || activeMarks.get(conversationId)?.questionId
      put(activeMarks, conversationId, { revision: ++revision, questionId })
    },
    gapIn: (messageId: string) => entries.get(messageId)?.gapAt,
    /** Call once the history has been read. What it lacks is lost for good. */
    closeGap(messageId: string, gapAt: number) {
      const entry = entries.get(messageId)
      if (entry?.gapAt !== gapAt) return
      entries.set(messageId, { ...entry, gapAt: undefined })
      changes.value++
    },
    consume,
    quiesceForIdle,
    settleMessages,
    setAside,
    forgetMessages,
    forgetConversations,
    present,
  }
}

function ofConversation<Held extends { conversationId: string }>(
  held: Held | undefined,
  conversationId: string,
) {
  return held?.conversationId === conversationId ? held : undefined
}
