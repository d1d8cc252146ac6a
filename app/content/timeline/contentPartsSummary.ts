/*
 * Boils an answer's parts down to tallies and flags in one walk over the segments of the shared
 * timeline. Neighbouring visible reasoning counts as a single block, while every other segment
 * adds to one tally. Whether the walk ended in reasoning then helps decide if a thinking item
 * shows.
 */
import type { ReasoningOverlayEntry } from '@/server-state/messages/chatMessage'
import {
  type AnswerPart,
  isBlankReasoning,
  isCouncilSegment,
  isResearchSegment,
  type ToolCall,
} from '../parts/contentSegments'
import { SAVE_TO_BRAIN_TOOL } from '../tools/assistantToolEvidence'
import { parseBrainSaveReceipt, parseWebSearchResults } from '../tools/toolResults'
import { buildContentTimeline } from './contentTimeline'
import { showsThinkingItem } from './renderBlocks'

/** Summarises an answer's parts to estimate its height. */
export interface ContentPartsSummary {
  reasoningCount: number
  toolCount: number
  textBreakCount: number
  attachmentCount: number
  councilStepCount: number
  researchStepCount: number
  brainReceiptCount: number
  hasImageStrip: boolean
  showsThinking: boolean
}

/**
 * One shared array, so that answers without parts hit the same entry of the timeline cache, which
 * goes by array identity.
 */
const NO_PARTS: readonly AnswerPart[] = Object.freeze([])

export function summarizeContentParts(
  parts: readonly AnswerPart[] | null | undefined,
  streaming: boolean,
  overlay?: readonly ReasoningOverlayEntry[],
): ContentPartsSummary {
  const { segments, phase } = buildContentTimeline(parts ?? NO_PARTS, overlay)
  const summary: ContentPartsSummary = {
    reasoningCount: 0,
    toolCount: 0,
    textBreakCount: 0,
    attachmentCount: 0,
    councilStepCount: 0,
    researchStepCount: 0,
    brainReceiptCount: 0,
    hasImageStrip: false,
    showsThinking: false,
  }
  let texts = 0
  let inReasoning = false
  for (const segment of segments) {
    // Skipped before `inReasoning` changes, so reasoning, blank reasoning and reasoning again
    // still count as one block.
    if (isBlankReasoning(segment)) continue
    if (segment.kind === 'reasoning') {
      if (!inReasoning) summary.reasoningCount++
      inReasoning = true
      continue
    }
    inReasoning = false
    if (segment.kind === 'text') texts++
    else if (isCouncilSegment(segment)) summary.councilStepCount++
    else if (isResearchSegment(segment)) summary.researchStepCount++
    else if (segment.kind === 'image' || segment.kind === 'file') summary.attachmentCount++
    else if (segment.kind !== 'tool') segment.kind satisfies never
    else if (isBrainSaveReceiptTool(segment)) summary.brainReceiptCount++
    else {
      summary.toolCount++
      // Search output is parsed only after streaming has ended, and no longer once one call has
      // yielded an image.
      if (!streaming && !summary.hasImageStrip) summary.hasImageStrip = hasResultImage(segment)
    }
  }
  // Three texts have two breaks between them; without the clamp, an answer with no text would give
  // -1.
  summary.textBreakCount = Math.max(0, texts - 1)
  summary.showsThinking = showsThinkingItem(streaming, phase, inReasoning)
  return summary
}

export function isBrainSaveReceiptTool(tool: ToolCall): boolean {
  return (
    tool.toolName === SAVE_TO_BRAIN_TOOL &&
    tool.state === 'done' &&
    parseBrainSaveReceipt(tool.output)?.status === 'completed'
  )
}

function hasResultImage(tool: ToolCall): boolean {
  return tool.state === 'done' && !!parseWebSearchResults(tool.output)?.some(({ image }) => image)
}
