export interface OnboardingPacing {
  /** The quiet time after a mark closes. */
  gapMs: number
  /** Maximum lessons per session. */
  sessionCap: number
  /** How long after the start the first lesson may open. */
  warmUpMs: number
}

export const ONBOARDING_PACING_STORAGE_KEY = 'ombrix:onboarding-pacing'
export const COACH_MARK_GAP_MS = 2000
const ONBOARDING_WARM_UP_MS = 5000

export const createDefaultPacing = (): OnboardingPacing => ({
  gapMs: COACH_MARK_GAP_MS,
  sessionCap: 4,
  warmUpMs: ONBOARDING_WARM_UP_MS,
})

export const pacingAllowsLesson = (
  now: number,
  bootAt: number,
  shownThisSession: number,
  { warmUpMs, sessionCap }: OnboardingPacing,
) => now - bootAt >= warmUpMs && shownThisSession < sessionCap
