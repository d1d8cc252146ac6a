import { createInjectionState } from '@vueuse/core'
import { computed, reactive, ref, watch } from 'vue'
import type { CoachMarkBlocking, CoachMarkPlacement } from '@/onboarding/coach-mark/coachMarkOptions'
import { useIsMobile } from '@/ui/layout/useIsMobile'

type Knobs = Required<Omit<CoachMarkPlacement, 'collisionBoundary' | 'width' | 'moveTransition'>> & {
  blocking: CoachMarkBlocking
}

const DESIGN_DEFAULTS = { onion: { duration: 560, sideOffset: 4 }, card: { duration: 320, sideOffset: 10 } }

const [provideCoachMarkKnobs, injectKnobs] = createInjectionState(() => {
  const knobs = reactive<Knobs>({
    design: 'onion',
    animation: 'spring',
    motion: 'bloom',
    ...DESIGN_DEFAULTS.onion,
    side: 'bottom',
    align: 'center',
    collisionPadding: 16,
    arrow: true,
    avoidCollisions: true,
    sticky: 'partial',
    hideWhenDetached: false,
    tracking: 'optimized',
    blocking: 'outside',
  })
  const isForcedCompact = ref(false)
  const isMobile = useIsMobile()
  watch(
    () => knobs.design,
    (design) => Object.assign(knobs, DESIGN_DEFAULTS[design]),
  )

  const markProps = computed(() => ({ ...knobs, compact: isForcedCompact.value || isMobile.value }))
  return { knobs, isForcedCompact, markProps }
})

export { provideCoachMarkKnobs }
export const useCoachMarkKnobs = () => injectKnobs()!
