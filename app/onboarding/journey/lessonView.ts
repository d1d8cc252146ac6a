/*
 * Translates one step of a lesson into props for the mark. Values are taken from the step first,
 * then from the lesson, then from a default. The presence of steps decides between a tour, with a
 * counter and two buttons, and a single mark, which has no secondary button.
 */
import { translate } from '@/foundation/i18n/i18n'
import type { CoachMarkJellyPose } from '../coach-mark/coachMarkOptions'
import type { LessonKey } from '../ledger/catalogue'
import { type JourneyLesson, stepOf } from './journeys'

/** On a lesson's first step; later the mascot points at the anchor. */
const JOURNEY_MASCOT_POSES: Partial<Record<LessonKey, CoachMarkJellyPose>> = {
  'journey.welcome': 'waving',
  'journey.closing': 'waving',
  'journey.first-answer': 'presenting',
  'journey.mention': 'speaking',
  'journey.comment-mode': 'speaking',
  'journey.brain-save': 'thinking',
  'journey.brain-recall': 'thinking',
  'journey.brain-map': 'thinking',
  'journey.search': 'searching',
  'journey.invite': 'waving',
  'journey.laboratory': 'experimenting',
}

/** The props of the `CoachMark` that shows this step of a lesson. */
export function lessonView(lesson: JourneyLesson, index: number) {
  const { steps } = lesson
  // An index without a step gives the lesson itself, which is how a single mark gets its texts.
  const step = stepOf(lesson, index)
  return {
    side: step.side ?? lesson.side ?? 'bottom',
    jelly: index > 0 ? 'auto' : (JOURNEY_MASCOT_POSES[lesson.key] ?? 'auto'),
    title: translate(step.titleKey),
    description: translate(step.descriptionKey),
    step: steps && { index, total: steps.length },
    primaryLabel: primaryLabel(lesson, index),
    secondaryLabel: steps && secondaryLabel(lesson, index),
    moveTransition: !!steps,
    spotlight: step.spotlight ?? lesson.spotlight ?? !!steps,
    dismissOnOutside: lesson.dismissOnOutside ?? true,
    motion: 'lift',
  } as const
}

function primaryLabel({ steps, actionLabelKey, finishLabelKey }: JourneyLesson, index: number) {
  // A single mark has a main label only if it names one, as the lesson about saving to a Brain
  // does.
  if (!steps) return actionLabelKey && translate(actionLabelKey)
  // With five steps, the indexes 0 to 3 read "next" and index 4 gets the closing label.
  if (index < steps.length - 1) return translate('next')
  return finishLabelKey ? translate(finishLabelKey) : translate('finish')
}

function secondaryLabel({ key }: JourneyLesson, index: number) {
  if (index > 0) return translate('back')
  // In the welcome tour this button ends all lessons and not just this one, so its label has to
  // say so.
  return key === 'journey.welcome' ? translate('skip-all-tips') : translate('skip')
}
