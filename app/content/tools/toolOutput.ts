/*
 * Recognises the envelope of `type` and `value` around a tool's output and takes the value out,
 * leaving other outputs as they came.
 */
import { isRecord } from '../parts/partFields'

const TOOL_OUTPUT_ENVELOPE_TYPES = ['json', 'text', 'error-text', 'error-json', 'content'] as const
type ToolOutputEnvelopeType = (typeof TOOL_OUTPUT_ENVELOPE_TYPES)[number]

/** Null for results without an envelope. */
export function toolOutputEnvelopeType(output: unknown): ToolOutputEnvelopeType | null {
  if (!isRecord(output) || !('value' in output)) return null
  return TOOL_OUTPUT_ENVELOPE_TYPES.find((type) => type === output.type) ?? null
}

export function unwrapToolOutput(output: unknown): unknown {
  // The type decides, so an enveloped null is unwrapped too.
  return toolOutputEnvelopeType(output) ? (output as { value: unknown }).value : output
}
