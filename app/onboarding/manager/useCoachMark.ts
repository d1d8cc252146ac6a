import { computed, type MaybeRefOrGetter, onScopeDispose, ref, toValue, watch } from 'vue'
import type { DismissReason } from '../coach-mark/coachMarkOptions'
import type { CoachMarkKey } from '../ledger/catalogue'
import { useAnchorVisibility } from './useAnchorVisibility'
import { useOnboarding } from './useOnboarding'

interface CoachMarkOptions {
  anchor: MaybeRefOrGetter<HTMLElement | null | undefined>
  /** How long the mark must be eligible before it may open. */
  delay?: number
  condition?: MaybeRefOrGetter<boolean>
  /** Minimum time after the previous mark. */
  gapMs?: number
  /** True between two steps of a tour, when the anchor may be missing. */
  isMoving?: MaybeRefOrGetter<boolean>
}

const COACH_MARK_DEFAULT_DELAY_MS = 600

/** Registers a mark while its anchor is visible and its condition is true. */
export function useCoachMark(key: CoachMarkKey, options: CoachMarkOptions, manager = useOnboarding()) {
  const { anchor, delay = COACH_MARK_DEFAULT_DELAY_MS, condition = true, gapMs, isMoving = false } = options
  const { scheduler } = manager
  const isOpen = computed(() => manager.activeKey.value === key)
  const isVisible = useAnchorVisibility(
    computed(() => toValue(anchor)),
    isOpen,
  )
  const eligible = computed(
    () =>
      manager.isWanted(key) && (isVisible.value || (isOpen.value && toValue(isMoving))) && toValue(condition),
  )
  const ready = ref(false)

  onScopeDispose(scheduler.register(key, { eligible, ready, gapMs }))
  watch(
    eligible,
    (isEligible, _, onCleanup) => {
      if (!isEligible) {
        ready.value = false
        scheduler.interrupt(key)
        scheduler.evaluate()
        return
      }
      const timer = setTimeout(() => {
        ready.value = true
        scheduler.evaluate()
      }, delay)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )

  return {
    isOpen,
    complete: () => manager.markSeen(key),
    dismiss: (reason: DismissReason) => (reason === 'outside' ? manager.snooze(key) : manager.markSeen(key)),
  }
}
