/*
 * Lets a person try out lesson eligibility by hand, with knobs in place of real signals and an
 * in-memory ledger for one fixed user. Knobs feed signals, the ledger feeds user, and rows
 * recomputes from both through eligibilityOf, which the live table uses too.
 */
import { computed, reactive, shallowRef } from 'vue'
import { ONBOARDING_JOURNEYS, type OnboardingSignals } from '@/onboarding/journey/journeys'
import { getCoachMarkVersion } from '@/onboarding/ledger/catalogue'
import {
  createOnboardingLedger,
  getOnboardingUser,
  removeLessonRecord,
  setLessonStatus,
} from '@/onboarding/ledger/onboardingLedger'
import { eligibilityOf } from './liveRows'

export type Sandbox = ReturnType<typeof useSandbox>

const UID = 'playground'

export const SANDBOX_COUNTS = {
  conversationCount: 0,
  brainCount: 0,
  brainEntryCount: 0,
  folderCount: 0,
  memberCount: 1,
  indexEntryCount: 0,
}

export const SANDBOX_FLAGS = {
  hasAssistantAnswer: false,
  laboratoryVisited: false,
  isCompactViewport: false,
  isWideDesktop: true,
  usedMention: false,
  usedSlash: false,
  usedAttach: false,
}

const DEFAULTS = { ...SANDBOX_COUNTS, ...SANDBOX_FLAGS, typedChars: 0 }

/** Hand-set signals and a ledger that is never stored. */
export function useSandbox() {
  // Copied, because edits to the knobs would otherwise change DEFAULTS, which reset reads.
  const knobs = reactive({ ...DEFAULTS })
  const ledger = shallowRef(createOnboardingLedger())
  const user = computed(() => getOnboardingUser(ledger.value, UID))

  const signals = computed((): OnboardingSignals => {
    const { usedMention, usedSlash, usedAttach, ...rest } = knobs
    // The switches become act counts, 1 for on and 0 for off, and are left out of the plain
    // signals.
    const acts = { mention: Number(usedMention), slash: Number(usedSlash), attach: Number(usedAttach) }
    return { ...rest, acts, conversationsLoaded: true, accountAgeDays: 0 }
  })

  const rows = computed(() =>
    ONBOARDING_JOURNEYS.map((lesson) => {
      const row = eligibilityOf(lesson, user.value, signals.value)
      // Unlike isOfferable, this leaves out identity, backoff, expiry and snooze, for which the
      // sandbox has no knobs.
      return { ...row, candidate: !row.disabled && !row.resolved && row.gateOk && !row.missing.length }
    }),
  )

  return {
    knobs,
    rows,
    // Toggling a done lesson removes its record instead of storing another status. The ledger is
    // assigned anew because a shallowRef reacts to replacement, not to changes inside its value.
    toggle(key: string) {
      ledger.value =
        user.value?.lessons[key]?.status === 'done'
          ? removeLessonRecord(ledger.value, UID, key)
          : setLessonStatus(ledger.value, UID, key, 'done', getCoachMarkVersion(key), Date.now())
    },
    reset() {
      ledger.value = createOnboardingLedger()
      Object.assign(knobs, DEFAULTS)
    },
  }
}
