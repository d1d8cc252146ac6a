import type { ContentPartsSummary } from '@/content/timeline/contentPartsSummary'

export interface MessageRowShape {
  role: 'USER' | 'ASSISTANT'
  content: string
  columnWidth: number
  attachmentCount: number
  reactionCount: number
  isFirstInGroup: boolean
  isLastInGroup: boolean
  hasActionsRow: boolean
  hasInlineError: boolean
  /** Summary of an answer's other parts. */
  assistantContent?: ContentPartsSummary
}

const LINE_PX = 23
const CHARACTER_PX = 7
const ACTIONS_PX = 44
const ATTACHMENT_ROW_PX = 200
const COLLAPSED_PX = 288
export const LONG_MESSAGE_CHARACTERS = 1000

/** Estimates the height of a row that hasn't been rendered yet. */
export function estimateMessageRowHeight(shape: MessageRowShape): number {
  const body = shape.role === 'USER' ? userHeight(shape) : answerHeight(shape)
  const height = body + (shape.hasInlineError ? 56 : 0) + estimateRowFooterHeight(shape)
  return Math.max(40, Math.round(height))
}

/** The action row and the space below a message. */
export function estimateRowFooterHeight({
  isLastInGroup,
  hasActionsRow,
}: Pick<MessageRowShape, 'isLastInGroup' | 'hasActionsRow'>): number {
  return (hasActionsRow ? ACTIONS_PX : 0) + (isLastInGroup ? 12 : 4)
}

function userHeight(shape: MessageRowShape): number {
  let text = textHeight(shape.content, shape.columnWidth * 0.75 - 32)
  if (shape.content.length > LONG_MESSAGE_CHARACTERS) text = Math.min(text, COLLAPSED_PX) + 52
  return (
    text +
    24 +
    (shape.isFirstInGroup ? 26 : 0) +
    attachmentsHeight(shape.attachmentCount) +
    (shape.reactionCount ? 4 + Math.ceil(shape.reactionCount / 5) * 28 : 0)
  )
}

function answerHeight({ content, columnWidth, assistantContent: summary }: MessageRowShape): number {
  const text = textHeight(content, columnWidth) + 39
  if (!summary) return text
  const lines =
    summary.reasoningCount + summary.toolCount + summary.brainReceiptCount + (summary.showsThinking ? 1 : 0)
  return (
    text +
    lines * 30 +
    summary.councilStepCount * 52 +
    summary.researchStepCount * 44 +
    summary.textBreakCount * 6 +
    attachmentsHeight(summary.attachmentCount) +
    (summary.hasImageStrip ? 80 : 0)
  )
}

function textHeight(content: string, width: number): number {
  const charactersPerLine = Math.max(20, Math.floor(Math.max(160, width) / CHARACTER_PX))
  let lines = 0
  for (const line of content.split('\n')) lines += Math.max(1, Math.ceil(line.length / charactersPerLine))
  return lines * LINE_PX
}

function attachmentsHeight(count: number): number {
  return Math.ceil(count / 2) * ATTACHMENT_ROW_PX
}
