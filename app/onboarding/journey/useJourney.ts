/*
 * Connects the lesson list to the onboarding manager and gives the view one mark with its
 * handlers. Each lesson is registered with an anchor and a condition; the manager reports the
 * active key, and useJourneySteps places the steps of that lesson. The mark is then derived from
 * the placed step. The handlers either move between steps or write an outcome to the manager, so
 * the view holds no lesson state of its own.
 */
import { computed, ref, watch } from 'vue'
import { getCoachMarkAnchor } from '@/foundation/overlays/coachMarkAnchors'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { useModelSelectorSignals } from '@/models/selector/useModelSelectorSignals'
import { isProvisionalConversationId } from '@/server-state/conversations/conversationIds'
import { useConversationQuery } from '@/server-state/conversations/conversationQueries'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import type { DismissReason } from '../coach-mark/coachMarkOptions'
import { useCoachMark } from '../manager/useCoachMark'
import { useOnboarding } from '../manager/useOnboarding'
import { type JourneyLesson, liesInSidebar, ONBOARDING_JOURNEYS, passesGate, stepOf } from './journeys'
import { lessonView } from './lessonView'
import { useJourneySteps } from './useJourneySteps'
import { useJourneySurfaces } from './useJourneySurfaces'
import { useOnboardingSignals } from './useOnboardingSignals'
import { useOpenDrawers } from './useOpenDrawers'
import { useTriedControl } from './useTriedControl'

/** Registers all lessons with the manager and renders the open one. */
export function useJourney() {
  const onboarding = useOnboarding()
  const { signals } = useOnboardingSignals()
  const haptics = useHaptics()
  const modelSelector = useModelSelectorSignals()
  const { isSidebarDrawerOpen, isIndexDrawerOpen } = useOpenDrawers()
  const isAnswering = useIsAnswering()
  const isCreatingBrain = ref(false)

  const activeLesson = computed(() =>
    ONBOARDING_JOURNEYS.find(({ key }) => key === onboarding.activeKey.value),
  )
  // A quit tour was left midway and may come back, unlike one that is skipped or done.
  const wasQuit = ({ key }: JourneyLesson) => onboarding.lessonRecord(key)?.status === 'quit'

  const { placed, lastPlaced, isMoving, moveBy } = useJourneySteps({
    activeLesson,
    surfaces: useJourneySurfaces(onboarding.overlayDriven),
    firstStepOf(lesson) {
      // A quit tour resumes at its stored step. The minimum keeps that inside the list: a stored 7
      // in a tour of five steps becomes 4, and a lesson without steps gives 0.
      const quitAt = wasQuit(lesson) ? (onboarding.lessonRecord(lesson.key)?.step ?? 0) : 0
      return Math.min(quitAt, (lesson.steps?.length ?? 1) - 1)
    },
    onFinish({ key }) {
      haptics.success()
      onboarding.resolveLesson(key, 'done')
    },
  })

  // Each lesson's condition runs through here, so an answer in progress or an open index drawer
  // holds back all of them.
  function fitsNow(lesson: JourneyLesson) {
    if (isAnswering.value || isIndexDrawerOpen.value) return false
    // The welcome tour closes the sidebar itself.
    const isCovered = isSidebarDrawerOpen.value && lesson.key !== 'journey.welcome' && !liesInSidebar(lesson)
    // Test mode skips the gate but not the checks above, since a covered anchor could not be seen
    // anyway.
    return !isCovered && (onboarding.testMode.value || passesGate(lesson, signals))
  }

  for (const lesson of ONBOARDING_JOURNEYS) {
    // Before a lesson is placed, its own anchor stands in for the first step; afterwards the
    // anchor follows the current step.
    const step = () => (placed.value?.lesson === lesson ? stepOf(lesson, placed.value.index) : lesson)
    useCoachMark(lesson.key, {
      anchor: () => getCoachMarkAnchor(step().anchor),
      condition: () => fitsNow(lesson),
      delay: lesson.delay,
      gapMs: lesson.gapMs,
      isMoving,
    })
  }

  // Uses the last placed step, so the anchor stays known after the lesson is no longer placed.
  const anchor = computed(() => {
    if (!lastPlaced.value) return
    const { lesson, index } = lastPlaced.value
    return getCoachMarkAnchor(stepOf(lesson, index).anchor)
  })
  const isTrying = useTriedControl(anchor)
  // On a phone the panel is modal, which would end the lesson.
  watch(
    () => isTrying.value && !!placed.value,
    (isTriedNow, _, onCleanup) => {
      // If the flag is already set, someone else holds it. Returning before the cleanup is
      // registered keeps this watcher from clearing a flag it did not set.
      if (!isTriedNow || onboarding.overlayDriven.value) return
      onboarding.overlayDriven.value = true
      onCleanup(() => {
        onboarding.overlayDriven.value = false
      })
    },
    // Must run before the manager detects the modal.
    { flush: 'sync' },
  )

  watch(activeLesson, (lesson) => {
    // A single mark without a spotlight leaves the model selector as it is.
    if (lesson?.steps || lesson?.spotlight) modelSelector.requestClose()
  })
  // The sidebar closes when it becomes a drawer, which may hide the step's anchor.
  watch(
    () => signals.isCompactViewport,
    () => moveBy(0),
  )

  return {
    isCreatingBrain,
    mark: computed(() => {
      if (!lastPlaced.value) return undefined
      const { lesson, index } = lastPlaced.value
      // While the user tries the control, the mark is hidden but its lesson stays placed, so it
      // can show again afterwards.
      const isOpen = !!placed.value && !isTrying.value
      return { ...lessonView(lesson, index), reference: anchor.value, open: isOpen }
    }),
    onPrimary() {
      const lesson = placed.value?.lesson
      // Steps are checked first: in a tour this button moves on, and passing the last step
      // finishes the lesson through onFinish.
      if (lesson?.steps) moveBy(1)
      else if (lesson?.action === 'create-brain') isCreatingBrain.value = true
      else if (lesson) onboarding.markSeen(lesson.key)
    },
    onSecondary() {
      // A click during a move is ignored, because the placed step is about to change.
      if (!placed.value || isMoving.value) return
      const { lesson, index } = placed.value
      if (index > 0) moveBy(-1)
      else if (lesson.key === 'journey.welcome') onboarding.skipAllLessons()
      else onboarding.resolveLesson(lesson.key, 'skip')
    },
    onDismiss(reason: DismissReason) {
      if (!placed.value) return
      const { lesson, index } = placed.value
      // A click outside only snoozes. Closing a tour for the first time stores the step as "quit",
      // for firstStepOf to resume from; closing it again after that stores "skip". A single mark
      // just counts as seen.
      if (reason === 'outside') onboarding.snooze(lesson.key)
      else if (lesson.steps) onboarding.resolveLesson(lesson.key, wasQuit(lesson) ? 'skip' : 'quit', index)
      else onboarding.markSeen(lesson.key)
    },
    // The lesson is resolved only once the Brain is saved, so opening the dialog and cancelling it
    // does not complete it.
    onBrainSaved: () => onboarding.resolveLesson('journey.brain-save', 'done'),
  }
}

function useIsAnswering() {
  const { selectedConversationId: id } = useSelectedConversation()
  const { data: conversation } = useConversationQuery(id, false)
  // Without a loaded conversation the status is undefined, and only the id can still make this
  // true.
  return computed(() => {
    const status = conversation.value?.status
    // A provisional id means that the first question is on its way.
    return status === 'BUSY' || status === 'STREAMING' || isProvisionalConversationId(id.value)
  })
}
