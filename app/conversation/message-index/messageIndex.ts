import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import {
  isComment,
  type MessageRow,
  momentOf,
  type TranscriptMessage,
  type TranscriptRow,
} from '../transcript-rows/transcriptRows'

export interface MessageIndexEntry {
  key: string
  messageId: string
  label: string
  day: string
  createdAt: string
  rowIndex: number
  isCompacted: boolean
  /** The beginning of the answer. May be empty. */
  reply: string
  isComment: boolean
}

export interface MessageIndexGroup {
  day: string
  date: string
  entries: MessageIndexEntry[]
}

const labelOf = memoizeByObject((message: TranscriptMessage) => messageIndexLabel(message.content))
const replyOf = memoizeByObject((message: TranscriptMessage) => messageIndexReply(message.content))

/** Computes its texts lazily, since only a few of thousands of entries are visible. */
class IndexEntry implements MessageIndexEntry {
  answer: TranscriptMessage | null = null

  constructor(
    readonly row: MessageRow,
    readonly rowIndex: number,
    readonly day: string,
  ) {}

  get key() {
    return this.row.key
  }
  get messageId() {
    return this.row.message.id
  }
  get createdAt() {
    return this.row.message.createdAt
  }
  get isCompacted() {
    return this.row.isCompacted
  }
  get isComment() {
    return isComment(this.row.message)
  }
  get label() {
    return labelOf(this.row.message)
  }
  get reply() {
    return this.answer ? replyOf(this.answer) : ''
  }

  looksLike(other: IndexEntry): boolean {
    return (
      this.key === other.key &&
      this.messageId === other.messageId &&
      this.rowIndex === other.rowIndex &&
      this.isCompacted === other.isCompacted &&
      (this.row.message === other.row.message || this.label === other.label) &&
      (this.answer === other.answer || this.reply === other.reply)
    )
  }
}

export function buildMessageIndexGroups(rows: readonly TranscriptRow[]): MessageIndexGroup[] {
  const groups: (MessageIndexGroup & { entries: IndexEntry[] })[] = []
  let unanswered: IndexEntry | null = null

  for (const [rowIndex, row] of rows.entries()) {
    if (row.kind !== 'message') continue
    if (row.message.role !== 'USER') {
      if (unanswered) unanswered.answer = row.message
      unanswered = null
      continue
    }

    const { day } = momentOf(row.message)
    if (day === null) continue
    let group = groups.at(-1)
    if (group?.day !== day) {
      group = { day, date: row.message.createdAt, entries: [] }
      groups.push(group)
    }
    const entry = new IndexEntry(row, rowIndex, day)
    group.entries.push(entry)
    if (!entry.isComment) unanswered = entry
  }
  return groups
}

/** A streamed chunk seldom changes what the index shows. */
export function isSameIndex(a: MessageIndexGroup[], b: MessageIndexGroup[]): boolean {
  return (
    a.length === b.length &&
    a.every(({ day, entries }, i) => {
      const others = b[i]!.entries as IndexEntry[]
      return (
        day === b[i]!.day &&
        entries.length === others.length &&
        (entries as IndexEntry[]).every((entry, j) => entry.looksLike(others[j]!))
      )
    })
  )
}

export function indexKeyAtRow(groups: readonly MessageIndexGroup[], rowIndex: number): string | null {
  let key: string | null = null
  for (const group of groups) {
    for (const entry of group.entries) {
      if (entry.rowIndex > rowIndex) return key
      key = entry.key
    }
  }
  return key
}

export function messageIndexLabel(text: string, limit = 90): string {
  const line = text.split('\n').find((candidate) => candidate.trim() && !isFence(candidate)) ?? ''
  const label = stripInlineMarkdown(line)
  if (label.length <= limit) return label
  const cut = label.slice(0, limit)
  const lastSpace = cut.lastIndexOf(' ')
  return `${(lastSpace > limit * 0.6 ? cut.slice(0, lastSpace) : cut).trimEnd()}…`
}

export function messageIndexReply(text: string, limit = 220): string {
  const kept: string[] = []
  let length = 0
  for (const [line] of text.matchAll(/[^\n]+/g)) {
    if (isFence(line) || length >= limit) break
    const plain = stripInlineMarkdown(line.trim())
    if (!plain) continue
    kept.push(plain)
    length += plain.length
  }
  const reply = kept.join('\n')
  return reply.length > limit ? `${reply.slice(0, limit).trimEnd()}…` : reply
}

export function stripInlineMarkdown(line: string): string {
  return line
    .replace(/^\s*#{1,6}\s+/, '')
    .replace(/^\s*[-*+]\s+/, '')
    .replace(/^\s*\d+\.\s+/, '')
    .replace(/^\s*>\s+/, '')
    .replace(/!\[[^\]]*\]\([^)]*\)/g, '')
    .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/`([^`]*)`/g, '$1')
    .replace(/[*_~]/g, '')
    .replace(/\s+/g, ' ')
    .trim()
}

function isFence(line: string): boolean {
  return line.trim().startsWith('```')
}
