import { computed, type Ref } from 'vue'
import { attachmentsFromParts } from '@/content/attachments/partAttachments'
import { summarizeContentParts } from '@/content/timeline/contentPartsSummary'
import { remPx } from '@/foundation/platform/remPx'
import { estimateMessageRowHeight } from '../../transcript-rows/messageRowHeight'
import type { TranscriptMessage, TranscriptRow } from '../../transcript-rows/transcriptRows'

export interface RowHeightSetting {
  columnWidth: number
  isPhone: boolean
  codeRenderer: string
  readOnly: boolean
  fonts: string
}

export type RowHeights = ReturnType<typeof useRowHeights>

const SMALLEST_COLUMN_PX = 240

/** Estimated row heights, and the key that measured heights depend on. */
export function useRowHeights(setting: Ref<RowHeightSetting>) {
  const estimates = new Map<string, { row: TranscriptRow; signature: string; height: number }>()

  /** Changes with everything that affects all row heights. */
  const measurementKey = computed(() => {
    const { columnWidth, codeRenderer, readOnly, fonts } = setting.value
    return [`w${Math.round(columnWidth)}`, codeRenderer, readOnly ? 'readonly' : 'actions', fonts].join(':')
  })

  /** At the usual font size. */
  function estimateOf(row: TranscriptRow | undefined): number {
    switch (row?.kind) {
      case undefined:
        return 96
      case 'history-start':
        return 40
      case 'day-divider':
      case 'presence-event':
        return 44
      case 'compaction-divider':
        return 62
      case 'message': {
        const known = estimates.get(row.key)
        // Cached, since the virtualiser asks for thousands of rows at a time.
        if (known?.row === row) return known.height
        const signature = `${measurementKey.value}:${measurementRevision(row)}`
        const height = known?.signature === signature ? known.height : estimateMessage(row)
        estimates.set(row.key, { row, signature, height })
        return height
      }
    }
  }

  function estimateMessage(row: Extract<TranscriptRow, { kind: 'message' }>): number {
    const { message } = row
    const { columnWidth, isPhone, readOnly } = setting.value
    const isUser = message.role === 'USER'
    return estimateMessageRowHeight({
      role: message.role,
      content: message.content,
      columnWidth: Math.max(SMALLEST_COLUMN_PX, columnWidth / remPx(1) - (isPhone ? 24 : 48)),
      attachmentCount: isUser ? attachmentsFromParts(message.contentParts).length : 0,
      reactionCount: message.reactions?.length ?? 0,
      isFirstInGroup: row.isFirstInGroup,
      isLastInGroup: row.isLastInGroup,
      hasActionsRow: hasActionsRow(message, readOnly),
      hasInlineError: Boolean(message.sendFailure || message.streamError) || message.status === 'FAILED',
      assistantContent: isUser
        ? undefined
        : summarizeContentParts(message.contentParts, message.isStreaming, message.reasoningOverlay),
    })
  }

  return {
    measurementKey,
    estimateOf: (row: TranscriptRow | undefined) => remPx(estimateOf(row)),
    forget: (key: string) => estimates.delete(key),
    forgetAll: () => estimates.clear(),
  }
}

/** A height measured under one revision is valid only for that revision. */
export function measurementRevision(row: TranscriptRow): string {
  return row.kind === 'message'
    ? `${row.revision}:${row.message.isStreaming ? 'streaming' : 'settled'}`
    : row.kind
}

export function hasActionsRow(message: TranscriptMessage, readOnly: boolean): boolean {
  if (readOnly) return false
  if (message.role === 'USER') return message.content !== '' && Boolean(message.askFrom)
  return ['COMPLETED', 'FAILED', 'CANCELLED'].includes(message.status)
}
