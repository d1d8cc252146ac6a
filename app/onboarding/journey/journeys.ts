/*
 * Holds the onboarding lessons as data: the anchor each points at, its text keys, its timing and
 * the condition for showing it. A lesson has the fields of a step itself, so one without steps
 * serves as its own single step. Gates are plain functions of the signals and keep no state, which
 * lets the caller ask them again whenever a signal changes. The helpers at the end answer whether
 * a gate passes, which step is meant and whether it lies in the sidebar.
 */
import type { CoachMarkAnchorId } from '@/foundation/overlays/coachMarkAnchors'
import type { CoachMarkSide } from '../coach-mark/coachMarkOptions'
import type { LessonKey } from '../ledger/catalogue'
import type { OnboardingUserRecord } from '../ledger/onboardingLedger'

export interface OnboardingSignals {
  conversationsLoaded: boolean
  /** At least one more than a page while further pages exist. */
  conversationCount: number
  hasAssistantAnswer: boolean
  typedChars: number
  brainCount: number
  brainEntryCount: number
  folderCount: number
  memberCount: number
  laboratoryVisited: boolean
  isCompactViewport: boolean
  isWideDesktop: boolean
  indexEntryCount: number
  accountAgeDays: number | null
  /**
   * The gates only test whether an act is there, so a missing entry means that the user has not
   * done it yet.
   */
  acts: OnboardingUserRecord['acts']
}

export type JourneySurface = 'sidebar' | 'laboratory'

/**
 * Each step of a tour names its own anchor and texts, so a tour can walk across different parts of
 * the page.
 */
export interface JourneyStep {
  anchor: CoachMarkAnchorId
  titleKey: string
  descriptionKey: string
  /** As in a left-to-right language. */
  side?: CoachMarkSide
  /** A surface that is opened for this step. */
  opens?: JourneySurface
  /**
   * The step's value goes before the lesson's. If neither is set, a tour gets a spotlight and a
   * single mark does not.
   */
  spotlight?: boolean
}

/** Content and condition of a lesson. Priority and prerequisites are in the catalogue. */
export interface JourneyLesson extends Omit<JourneyStep, 'opens'> {
  /**
   * Links the lesson to its stored record and its mascot pose. It must be unique in the list,
   * because the open lesson is found by it.
   */
  key: LessonKey
  delay?: number
  /** Minimum time after the previous mark. */
  gapMs?: number
  /**
   * A lesson without a gate passes at once.
   */
  gate?: (signals: OnboardingSignals) => boolean
  /** Describes the condition in the inspector. */
  gateLabel?: string
  /** Makes the lesson a tour. */
  steps?: JourneyStep[]
  /**
   * Replaces the usual text of the button on the last step of a tour. A single mark does not use
   * it.
   */
  finishLabelKey?: string
  /**
   * Clicking outside dismisses the mark unless this is explicitly false.
   */
  dismissOnOutside?: boolean
  /**
   * The main button of a single mark then starts this action and does not mark the lesson as seen.
   */
  action?: 'create-brain'
  actionLabelKey?: string
}

/**
 * The gate labels of both lessons repeat these numbers as text, so change them together.
 */
export const TYPED_CHARS_FOR = { mention: 40, slash: 120 }

/** A mark with the texts of that name. */
const mark = (name: string, anchor: CoachMarkAnchorId, side?: CoachMarkSide) => ({
  anchor,
  side,
  titleKey: `coach-${name}-title`,
  descriptionKey: `coach-${name}-description`,
})

/**
 * In a tour, the lesson's own anchor has to be that of its first step: until the tour is placed,
 * the manager is given the lesson itself and waits for that anchor.
 */
export const ONBOARDING_JOURNEYS: readonly JourneyLesson[] = [
  {
    key: 'journey.welcome',
    ...mark('welcome-1', 'composer'),
    delay: 1500,
    finishLabelKey: 'got-it',
    dismissOnOutside: false,
    steps: [
      mark('welcome-1', 'composer', 'top'),
      mark('welcome-2', 'model-selector', 'bottom'),
      { ...mark('welcome-workspace', 'sidebar-workspace', 'right'), opens: 'sidebar' },
      { ...mark('welcome-invite', 'sidebar-invite', 'right'), opens: 'sidebar' },
      mark('welcome-3', 'composer-brain', 'top'),
    ],
  },
  {
    key: 'journey.first-answer',
    ...mark('first-answer', 'model-selector', 'bottom'),
    delay: 0,
    gapMs: 15_000,
    // The gap of 15 seconds still applies after the gate has passed, so an answer that comes right
    // after another mark does not bring this one up at once.
    gate: ({ hasAssistantAnswer }) => hasAssistantAnswer,
    gateLabel: 'an assistant has answered in the conversation on screen',
  },
  {
    key: 'journey.mention',
    ...mark('mention', 'composer', 'top'),
    gapMs: 60_000,
    // At 39 characters the gate is closed, at 40 it opens, and the first use of @ closes it for
    // good as long as the act stays recorded.
    gate: ({ typedChars, acts }) => typedChars >= TYPED_CHARS_FOR.mention && !acts.mention,
    gateLabel: '40+ characters typed in the composer this session · never used @',
  },
  {
    key: 'journey.slash',
    ...mark('slash', 'composer', 'top'),
    gapMs: 240_000,
    // The limit is three times that of the mention lesson, so that gate has had its chance well
    // before this one opens.
    gate: ({ typedChars, acts }) => typedChars >= TYPED_CHARS_FOR.slash && !acts.slash,
    gateLabel: '120+ characters typed this session · never ran a / command',
  },
  {
    key: 'journey.brain-save',
    ...mark('brain-save', 'composer-brain', 'top'),
    gapMs: 120_000,
    // Creating a Brain by any route closes this gate, as the count is then no longer 0.
    gate: ({ conversationCount, brainCount }) => conversationCount >= 2 && brainCount === 0,
    gateLabel: '2+ conversations · no Brain in this workspace yet',
    action: 'create-brain',
    actionLabelKey: 'coach-brain-save-action',
  },
  {
    key: 'journey.brain-recall',
    ...mark('brain-recall', 'composer-brain', 'top'),
    gate: ({ brainEntryCount }) => brainEntryCount >= 1,
    gateLabel: 'at least one memory saved to a Brain',
  },
  {
    key: 'journey.brain-map',
    ...mark('brain-map', 'sidebar-brains', 'right'),
    gapMs: 180_000,
    // Four entries are too few. By the fifth, the gate of the recall lesson has long been open as
    // well.
    gate: ({ brainEntryCount }) => brainEntryCount >= 5,
    gateLabel: '5+ memories saved across the workspace Brains',
  },
  {
    key: 'journey.folders',
    ...mark('folders', 'sidebar-folders', 'right'),
    gapMs: 120_000,
    gate: ({ conversationCount, folderCount }) => conversationCount >= 3 && folderCount === 0,
    gateLabel: '3+ conversations · no folders yet',
  },
  {
    key: 'journey.search',
    ...mark('search', 'sidebar-search', 'right'),
    gapMs: 180_000,
    gate: ({ conversationCount }) => conversationCount >= 8,
    gateLabel: '8+ conversations',
  },
  {
    key: 'journey.index-rail',
    ...mark('index-rail', 'chat-index-rail', 'left'),
    gapMs: 90_000,
    // Both parts are needed: a long index does not help on a narrower screen.
    gate: ({ indexEntryCount, isWideDesktop }) => indexEntryCount >= 3 && isWideDesktop,
    gateLabel: "3+ questions in the open chat's index · viewport at least 1280px wide",
  },
  {
    key: 'journey.invite',
    ...mark('invite', 'sidebar-workspace', 'bottom'),
    gapMs: 240_000,
    // Exactly one member, so a count of 0 does not pass for a workspace with a single user. The
    // comment lesson below needs two, hence the two gates are never open together.
    gate: ({ memberCount, conversationCount }) => memberCount === 1 && conversationCount >= 5,
    gateLabel: 'solo workspace · 5+ conversations',
  },
  {
    key: 'journey.comment-mode',
    ...mark('comment-mode', 'composer-asking', 'top'),
    gapMs: 120_000,
    gate: ({ memberCount }) => memberCount >= 2,
    gateLabel: '2+ workspace members',
  },
  {
    key: 'journey.laboratory',
    ...mark('laboratory-1', 'sidebar-laboratory'),
    gapMs: 300_000,
    // A visit to the laboratory closes the gate, however many conversations there are.
    gate: ({ conversationCount, laboratoryVisited }) => conversationCount >= 5 && !laboratoryVisited,
    gateLabel: '5+ conversations · no Laboratory opened yet',
    spotlight: false,
    steps: [
      { ...mark('laboratory-1', 'sidebar-laboratory', 'right'), opens: 'sidebar' },
      { ...mark('laboratory-2', 'laboratory-council-plate', 'bottom'), opens: 'laboratory' },
    ],
  },
  {
    key: 'journey.attachments',
    ...mark('attachments', 'composer-attachments', 'top'),
    gapMs: 180_000,
    gate: ({ conversationCount, acts }) => conversationCount >= 6 && !acts.attach,
    gateLabel: '6+ conversations · never attached a file',
  },
  {
    key: 'journey.tools-sheet',
    ...mark('tools-sheet', 'composer-tools', 'top'),
    gapMs: 180_000,
    gate: ({ isCompactViewport, conversationCount }) => isCompactViewport && conversationCount >= 4,
    gateLabel: 'compact (phone) viewport · 4+ conversations',
  },
  { key: 'journey.closing', ...mark('closing', 'sidebar-profile', 'top'), gapMs: 300_000 },
]

/**
 * Only a missing gate falls back to true; a gate that returns false stays false.
 */
export const passesGate = (lesson: JourneyLesson, signals: OnboardingSignals) =>
  lesson.gate?.(signals) ?? true

/** Lessons without steps consist of one step. */
export const stepOf = (lesson: JourneyLesson, index: number): JourneyStep => lesson.steps?.[index] ?? lesson

/**
 * Relies on the prefix of the anchor id. A new sidebar anchor needs it too, or its lesson is held
 * back while the sidebar drawer is open.
 */
export const liesInSidebar = ({ anchor }: JourneyStep) => anchor.startsWith('sidebar-')
