import type { ContentPart, StreamPart } from '@api/content'
import type { AssistantMessage, MessageStatus, UserMessage } from '@api/records'
import { perTimeZone } from '@/foundation/i18n/today'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import type { Presentation } from '@/server-state/messages/chatMessage'

type FieldsOf<Stored> = Partial<Omit<Stored, 'role' | 'status' | 'contentParts'>>

/** A message as its row shows it, with all fields of a question or of an answer. */
export interface TranscriptMessage extends FieldsOf<UserMessage>, FieldsOf<AssistantMessage>, Presentation {
  id: string
  role: 'USER' | 'ASSISTANT'
  content: string
  createdAt: string
  status: MessageStatus
  contentParts: (ContentPart | StreamPart)[]
  reasoningSegmentDurations?: ReadonlyMap<string, number>
  isStreaming: boolean
  /** Changes whenever anything visible in the message changes. */
  revision: string
}

export interface PresenceEvent {
  id: string
  action: 'joined' | 'left'
  userName: string
  afterMessageId: string
}

interface RowIdentity {
  /** Unique and stable. */
  key: string
  /** Rows with equal revisions have the same height. */
  revision: string
}

export interface MessageRow extends RowIdentity {
  kind: 'message'
  message: TranscriptMessage
  isFirstInGroup: boolean
  isLastInGroup: boolean
  isCompacted: boolean
}

export interface DayDividerRow extends RowIdentity {
  kind: 'day-divider'
  day: string
  date: string
}

export type TranscriptRow =
  | MessageRow
  | DayDividerRow
  | (RowIdentity & { kind: 'presence-event'; event: PresenceEvent })
  | (RowIdentity & { kind: 'compaction-divider'; until: string })
  | (RowIdentity & { kind: 'history-start' })

export interface TranscriptRowOptions {
  hasOlder?: boolean
  compactedUntil?: string | null
  showHistoryStart?: boolean
  presenceEvents?: readonly PresenceEvent[]
}

const GROUP_WINDOW_MS = 300_000

export function buildTranscriptRows(
  messages: readonly TranscriptMessage[],
  {
    hasOlder = false,
    compactedUntil = null,
    showHistoryStart = false,
    presenceEvents = [],
  }: TranscriptRowOptions = {},
): TranscriptRow[] {
  const boundary = compactedUntil === null ? Number.NaN : Date.parse(compactedUntil)
  const isCompacted = (message: TranscriptMessage) => momentOf(message).time <= boundary
  const lastCompacted = Number.isNaN(boundary) ? -1 : messages.findLastIndex(isCompacted)
  const eventsAfter = new Map<string, PresenceEvent[]>()
  for (const event of presenceEvents) {
    const events = eventsAfter.get(event.afterMessageId)
    if (events) events.push(event)
    else eventsAfter.set(event.afterMessageId, [event])
  }

  const rows: TranscriptRow[] = []
  if (showHistoryStart) rows.push({ kind: 'history-start', key: 'history-start', revision: 'history-start' })

  const dividersOfDay = new Map<string, number>()
  let currentDay: string | null = null

  messages.forEach((message, index) => {
    const { day } = momentOf(message)
    if (day !== null && day !== currentDay) {
      const count = (dividersOfDay.get(day) ?? 0) + 1
      dividersOfDay.set(day, count)
      // No divider for the first day if it may continue on an older page.
      if (currentDay !== null || !hasOlder) {
        const key = count === 1 ? `day-divider:${day}` : `day-divider:${day}#${count}`
        rows.push({ kind: 'day-divider', key, revision: key, day, date: message.createdAt })
      }
      currentDay = day
    }

    rows.push({
      kind: 'message',
      key: messageRowKey(message),
      revision: '',
      message,
      isFirstInGroup: true,
      isLastInGroup: true,
      isCompacted: index <= lastCompacted && isCompacted(message),
    })

    if (index === lastCompacted && compactedUntil !== null) {
      const key = `compaction-divider:${compactedUntil}`
      rows.push({ kind: 'compaction-divider', key, revision: key, until: compactedUntil })
    }
    for (const event of eventsAfter.get(message.localMessageId ?? message.id) ?? []) {
      const key = `presence-event:${event.id}`
      rows.push({ kind: 'presence-event', key, revision: key, event })
    }
  })

  rows.forEach((row, index) => {
    if (row.kind !== 'message') return
    const before = rows[index - 1]
    if (before?.kind === 'message' && continuesUserGroup(before.message, row.message)) {
      row.isFirstInGroup = false
      before.isLastInGroup = false
    }
  })
  for (const row of rows) if (row.kind === 'message') row.revision = messageRowRevision(row)
  return rows
}

export function messageRowKey(message: { id: string; localMessageId?: string | null }): string {
  return `message:${message.localMessageId ?? message.id}`
}

export function continuesUserGroup(previous: TranscriptMessage, next: TranscriptMessage): boolean {
  if (next.role !== 'USER' || previous.role !== 'USER') return false
  if (previous.userId !== next.userId) return false
  const gap = momentOf(next).time - momentOf(previous).time
  return gap >= 0 && gap <= GROUP_WINDOW_MS
}

export function messageRowRevision(row: Omit<MessageRow, 'kind' | 'key' | 'revision'>): string {
  const first = row.isFirstInGroup ? 'f' : '-'
  const last = row.isLastInGroup ? 'l' : '-'
  return `${ownRevisionOf(row.message)}:${first}:${last}:${row.isCompacted ? 'c' : '-'}`
}

const ownRevisionOf = memoizeByObject(({ revision, sendFailure, streamError }: TranscriptMessage) =>
  [
    revision || '0',
    sendFailure ? `send:${sendFailure.kind}:${sendFailure.message}` : 'send:-',
    streamError ? `stream:${streamError.httpStatus ?? '-'}:${streamError.message}` : 'stream:-',
  ].join(':'),
)

export function dayKey(time: string | number | Date): string | null {
  const date = new Date(time)
  if (Number.isNaN(date.getTime())) return null
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
}

/** The day divider that applies to a row. */
export function dayDividerAtRow(rows: readonly TranscriptRow[], index: number): DayDividerRow | null {
  let nearest: { day: string; date: string } | null = null
  for (let i = Math.min(index, rows.length - 1); i >= 0; i--) {
    const row = rows[i]!
    if (row.kind === 'day-divider') return row
    if (row.kind !== 'message' || nearest) continue
    const { day } = momentOf(row.message)
    if (day !== null) nearest = { day, date: row.message.createdAt }
  }
  return nearest && { kind: 'day-divider', key: 'day-divider:head', revision: 'head', ...nearest }
}

/** The index of the first divider or note directly above a row. */
export function turnStartIndex(rows: readonly TranscriptRow[], index: number): number {
  let start = index
  while (start > 0 && rows[start - 1]!.kind !== 'message') start--
  return start
}

export function liveAssistantMessageId(
  messages: readonly {
    id: string
    role: string
    askFrom?: string | null
    status?: string | null
    isStreaming?: boolean
    sendFailure?: object | null
  }[],
): string | null {
  const candidate = messages.findLast((message) => !isComment(message) && !message.sendFailure)
  if (!candidate || candidate.role === 'USER') return null
  return (candidate.isStreaming ?? candidate.status === 'PENDING') ? candidate.id : null
}

/** Comments have an empty `askFrom`. In old questions it may be missing. */
export function isComment(message: { role: string; askFrom?: string | null }): boolean {
  return message.role === 'USER' && 'askFrom' in message && !message.askFrom
}

/** When a message was written, as an instant and as a local day. */
export const momentOf = (message: TranscriptMessage) => moments()(message)

const moments = perTimeZone(() =>
  memoizeByObject(({ createdAt }: TranscriptMessage) => ({
    time: Date.parse(createdAt),
    day: dayKey(createdAt),
  })),
)
