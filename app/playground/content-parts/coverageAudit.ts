/*
 * Measures what a set of answer fixtures exercises in the content renderer. Parts are built into a
 * timeline, whose segments are translated into named surfaces, and the audit inverts that into
 * fixtures per surface. The same timeline also yields a compact signature, by which streamed and
 * stored forms of an answer are compared.
 */
import type { ContentPart, StreamPart } from '@api/content'
import type { PartFixture } from '@api/fixtures/answers'
import { toStoredParts } from '@api/fixtures/storedParts'
import {
  type ContentSegment,
  displayToolState,
  isCouncilSegment,
  isResearchSegment,
} from '@/content/parts/contentSegments'
import { buildContentTimeline } from '@/content/timeline/contentTimeline'
import { buildToolEvidence } from '@/content/tools/assistantToolEvidence'

/**
 * The keys define the Surface type and the rows of the audit. A key added here shows up with no
 * fixtures until the functions below report it.
 */
const SURFACE_LABELS = {
  reasoning: 'Reasoning block',
  'reasoning-multi': 'Reasoning block · merged steps',
  'tool-input-streaming': 'Call · arguments streaming',
  'tool-running': 'Call · running',
  'tool-done': 'Call · done',
  'tool-error': 'Call · failed',
  'tool-interrupted': 'Call · interrupted',
  'evidence-web': 'Evidence · web results',
  'evidence-brain': 'Evidence · Brain memories',
  'evidence-brain-empty': 'Evidence · Brain, nothing matched',
  'evidence-receipt': 'Evidence · save receipt',
  'evidence-raw': 'Evidence · raw JSON fallback',
  'image-strip': 'Web hero image strip',
  'attachment-image': 'Generated image tile',
  'attachment-file': 'Produced file tile',
  council: 'Council deliberation panel',
  research: 'Research timeline panel',
  'text-split': 'Answer split into several segments',
  'unknown-types': 'Unhandled part types (diagnostics)',
} as const

type Surface = keyof typeof SURFACE_LABELS

export interface SurfaceCoverage {
  id: Surface
  label: string
  fixtures: string[]
}

/** Which fixtures show each surface: one without a fixture is a surface that nobody looks at. */
export function auditSurfaces(fixtures: readonly PartFixture[]): SurfaceCoverage[] {
  const reached = fixtures.map(({ label, parts }) => ({ label, surfaces: surfacesOf(parts) }))
  return (Object.keys(SURFACE_LABELS) as Surface[]).map((id) => ({
    id,
    label: SURFACE_LABELS[id],
    fixtures: reached.filter(({ surfaces }) => surfaces.has(id)).map(({ label }) => label),
  }))
}

/** Part types to the labels of the fixtures that carry them. */
export function fixturesByPartType(fixtures: readonly PartFixture[]): Map<string, string[]> {
  // Types are made unique per fixture first, so an answer with many deltas lists its label once
  // under that type.
  const types = new Map<string, string[]>()
  for (const { label, parts } of fixtures)
    for (const type of new Set(parts.map((part) => part.type)))
      types.set(type, [...(types.get(type) ?? []), label])
  return types
}

/**
 * Finds answers whose stored parts differ from the streamed ones, which would rearrange at the end of the
 * stream.
 */
export function compareDialects(fixtures: readonly PartFixture[]) {
  return fixtures.map(({ label, parts }) => {
    const live = segmentSignature(parts)
    const stored = segmentSignature(toStoredParts(parts))
    return { label, live, stored, agrees: live === stored }
  })
}

/**
 * Gives for instance 'reasoning → tool:webSearch → text'. Only the kinds, tool names and their
 * order count; two answers with different wording have equal signatures.
 */
export function segmentSignature(parts: readonly (ContentPart | StreamPart)[]): string {
  return buildContentTimeline(parts)
    .segments.map((segment) => (segment.kind === 'tool' ? `tool:${segment.toolName}` : segment.kind))
    .join(' → ')
}

function surfacesOf(parts: readonly StreamPart[]): Set<Surface> {
  const { segments, unknownPartTypes } = buildContentTimeline(parts)
  const surfaces = new Set(segments.flatMap(surfacesOfSegment))
  const has = (type: string) => parts.some((part) => part.type === type)
  // Arguments streaming and running are passing states, so they are read from the raw parts: the
  // finished segments show how a call ended.
  if (has('tool-input-delta')) surfaces.add('tool-input-streaming')
  if (has('tool-call')) surfaces.add('tool-running')
  if (unknownPartTypes.length) surfaces.add('unknown-types')
  // Two reasoning segments in a row are what counts as merged steps. After the last segment the
  // lookup is undefined, which matches no kind.
  if (segments.some(({ kind }, index) => kind === 'reasoning' && segments[index + 1]?.kind === kind))
    surfaces.add('reasoning-multi')
  if (segments.filter(({ kind }) => kind === 'text').length > 1) surfaces.add('text-split')
  return surfaces
}

function surfacesOfSegment(segment: ContentSegment): Surface[] {
  if (segment.kind === 'reasoning') return ['reasoning']
  if (segment.kind === 'image') return ['attachment-image']
  if (segment.kind === 'file') return ['attachment-file']
  // The panels are tested before the general tool handling, because below it such a segment would
  // be dropped or counted as an ordinary call.
  if (isCouncilSegment(segment)) return ['council']
  if (isResearchSegment(segment)) return ['research']
  if (segment.kind !== 'tool') return []
  const state = displayToolState(segment, false)
  const evidence = buildToolEvidence(segment, state)
  // Any state other than done or error is filed as interrupted. Evidence adds to this list: a
  // finished web search with a picture yields 'tool-done', 'evidence-web' and 'image-strip'.
  const surfaces: Surface[] = state === 'done' || state === 'error' ? [`tool-${state}`] : ['tool-interrupted']
  if (evidence.kind === 'web') {
    surfaces.push('evidence-web')
    if (evidence.results.some(({ image }) => image)) surfaces.push('image-strip')
  } else if (evidence.kind === 'brain')
    surfaces.push(evidence.memories.length ? 'evidence-brain' : 'evidence-brain-empty')
  else if (evidence.kind === 'receipt' || evidence.kind === 'raw') surfaces.push(`evidence-${evidence.kind}`)
  return surfaces
}
