export type TipKey = 'chat.context-compaction'

/** Prerequisites of the last lesson. */
const JOURNEY = [
  'journey.welcome',
  'journey.first-answer',
  'journey.mention',
  'journey.slash',
  'journey.brain-save',
  'journey.brain-recall',
  'journey.brain-map',
  'journey.folders',
  'journey.search',
  'journey.index-rail',
  'journey.invite',
  'journey.comment-mode',
  'journey.laboratory',
  'journey.attachments',
  'journey.tools-sheet',
] as const

export type LessonKey = (typeof JOURNEY)[number] | 'journey.closing'
export type CoachMarkKey = TipKey | LessonKey

export interface CoachMarkCatalogEntry {
  key: CoachMarkKey
  /** Increase it to show the mark again to everybody. */
  version: number
  /** A tip is seen once per browser profile; lessons are paced and recorded per user. */
  kind: 'tip' | 'lesson'
  requires?: readonly LessonKey[]
  disabled?: boolean
  maxAccountAgeDays?: number
}

const lesson = (key: LessonKey, ...requires: LessonKey[]): CoachMarkCatalogEntry => ({
  key,
  version: 1,
  kind: 'lesson',
  requires,
})

/** In priority order. */
export const COACH_MARK_CATALOG: readonly CoachMarkCatalogEntry[] = [
  { key: 'chat.context-compaction', version: 1, kind: 'tip' },
  lesson('journey.welcome'),
  lesson('journey.first-answer', 'journey.welcome'),
  lesson('journey.folders', 'journey.first-answer'),
  lesson('journey.index-rail', 'journey.first-answer'),
  lesson('journey.mention', 'journey.first-answer'),
  lesson('journey.slash', 'journey.mention'),
  { ...lesson('journey.brain-save', 'journey.first-answer'), disabled: true },
  { ...lesson('journey.brain-recall', 'journey.first-answer'), disabled: true },
  { ...lesson('journey.brain-map', 'journey.brain-recall'), disabled: true },
  lesson('journey.search', 'journey.folders'),
  lesson('journey.invite', 'journey.folders'),
  lesson('journey.laboratory', 'journey.first-answer'),
  lesson('journey.attachments', 'journey.first-answer'),
  lesson('journey.tools-sheet', 'journey.first-answer'),
  lesson('journey.comment-mode', 'journey.first-answer'),
  lesson('journey.closing', ...JOURNEY),
]

export const ONBOARDING_LESSONS = COACH_MARK_CATALOG.filter(({ kind }) => kind === 'lesson')

export const getCoachMarkEntry = (key: string) => COACH_MARK_CATALOG.find((entry) => entry.key === key)

export const getCoachMarkVersion = (key: string) => getCoachMarkEntry(key)?.version ?? 1

export const isCoachMarkDisabled = (key: string) => getCoachMarkEntry(key)?.disabled === true

export const isLessonKey = (key: string): key is LessonKey => getCoachMarkEntry(key)?.kind === 'lesson'

export function getCoachMarkPriority(key: string): number {
  const index = COACH_MARK_CATALOG.findIndex((entry) => entry.key === key)
  return index === -1 ? COACH_MARK_CATALOG.length : index
}
