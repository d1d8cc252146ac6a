export interface DemoModel {
  name: string
  displayName: string
  company: string
}

export type DemoBeat =
  /** Without `askFrom`, the name of a model, it is a remark to the people in the room. */
  | { kind: 'say'; who: string; text: string; askFrom?: string; typingMs?: number }
  | { kind: 'wait'; ms: number }
  | { kind: 'answer'; model: string; reasoning?: string; text: string }
  | { kind: 'join'; who: string }
  | { kind: 'typing'; who: string; ms: number }

export interface DemoScenario {
  id: string
  /** The cast member whose turns are the visitor's own. */
  viewer: string
  cast: Record<string, { id: string; name: string }>
  /** The window's header shows the first. */
  models: Record<string, DemoModel>
  beats: DemoBeat[]
  pacing?: Partial<typeof DEMO_PACING>
}

export type Breakpoint = 'base' | 'sm' | 'lg' | 'xl'

/** The look of the window. `/playground/hero-demo-lab` explains and tries every field. */
export interface DemoPresentation {
  unifyFont: boolean
  bodyRem: number
  subdueReasoning: boolean
  reasoningWindowRem: number
  composer: 'slim' | 'expanded'
  /** In rem. */
  height: Record<Breakpoint, number>
  restAt: 'answer' | 'bottom'
  edgeFadePx: number
  scrollbar: 'visible' | 'hover' | 'hidden'
  seedFirstFrame: boolean
  follow: 'damped' | 'jump'
  gutterPx: { base: number; lg: number }
  rowGapPx: number
  streamCaret: boolean
  animateReasoningFold: boolean
  composerGhostType: boolean
  /** 0 never replays. */
  autoReplayMs: number
}

export interface PresenceRow {
  kind: 'presence'
  key: string
  userName: string
}

export interface UserRow {
  kind: 'user'
  key: string
  userId: string
  userName: string
  content: string
  createdAt: string
  askFrom: string | null
  status: 'PENDING' | 'COMPLETED'
}

export interface AssistantRow {
  kind: 'assistant'
  key: string
  createdAt: string
  displayName: string
  company: string
  parts: { type: string; id?: string; text?: string }[]
  streaming: boolean
  /** Milliseconds, by the id of a reasoning part. */
  durations: ReadonlyMap<string, number>
}

export type DemoRow = PresenceRow | UserRow | AssistantRow

const DEMO_PACING = {
  leadInMs: 500,
  /** How long the visitor's own message is pending. */
  ackMs: 320,
  preAnswerMs: 700,
  /** Between the end of the reasoning and the answer's text. */
  foldMs: 380,
  textChunkWords: 2,
  textChunkMs: 85,
  reasoningChunkWords: 1,
  reasoningChunkMs: 110,
  readHoldMs: 0,
  endHoldMs: 600,
}

export const DEMO_PRESENTATION: DemoPresentation = {
  unifyFont: true,
  bodyRem: 0.875,
  subdueReasoning: true,
  reasoningWindowRem: 5,
  composer: 'slim',
  height: { base: 30, sm: 30, lg: 34, xl: 36 },
  restAt: 'answer',
  edgeFadePx: 24,
  scrollbar: 'hidden',
  seedFirstFrame: true,
  follow: 'damped',
  gutterPx: { base: 16, lg: 20 },
  rowGapPx: 32,
  streamCaret: true,
  animateReasoningFold: true,
  composerGhostType: true,
  autoReplayMs: 0,
}

export const DEMO_FONT_FAMILY = '"Vazirmatn Variable", "Geist Variable", sans-serif, Tahoma'

export const resolveDemoPacing = (scenario: DemoScenario) => ({ ...DEMO_PACING, ...scenario.pacing })

/** Paragraphs that begin in bold become the items of one list. */
export function formatAnswerAsList(text: string): string {
  const paragraphs: string[] = []
  for (const paragraph of text.split('\n\n')) {
    if (!paragraph.startsWith('**')) {
      paragraphs.push(paragraph)
      continue
    }
    const item = `- ${paragraph.replaceAll('\n', ' ')}`
    paragraphs.push(paragraphs.at(-1)?.startsWith('- ') ? `${paragraphs.pop()}\n${item}` : item)
  }
  return paragraphs.join('\n\n')
}

export const withListAnswers = (scenario: DemoScenario): DemoScenario => ({
  ...scenario,
  beats: scenario.beats.map((beat) =>
    beat.kind === 'answer' ? { ...beat, text: formatAnswerAsList(beat.text) } : beat,
  ),
})
