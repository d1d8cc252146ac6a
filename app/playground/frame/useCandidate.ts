import { useEventListener } from '@vueuse/core'
import { computed, type WritableComputedRef } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { isEditableTarget } from '@/foundation/shortcuts/shortcutChord'

interface Options<Candidate> {
  candidates: readonly Candidate[]
  /** Shown while the address names no candidate. Default: the first. */
  fallback?: Candidate
  /** What the keys 1 to 9 choose from. Default: all candidates. */
  digitChoices?: (current: Candidate) => readonly Candidate[]
  /** The left and right arrows walk through all candidates, wrapping at the ends. */
  arrowKeys?: boolean
}

const ARROW_STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 }

/** The design that a bench shows: kept in `?v=` without a history entry, and switched by keys. */
export function useCandidate<Candidate extends { id: string }>({
  candidates,
  fallback = candidates[0] as Candidate,
  digitChoices = () => candidates,
  arrowKeys = false,
}: Options<Candidate>): WritableComputedRef<Candidate> {
  const route = useRoute()
  const router = useRouter()

  const candidate = computed({
    get: () => candidates.find(({ id }) => id === String(route.query.v).toLowerCase()) ?? fallback,
    set: ({ id }) => void router.replace({ query: { ...route.query, v: id }, hash: route.hash }),
  })

  function candidateFor(key: string) {
    if (/^[1-9]$/.test(key)) return digitChoices(candidate.value)[Number(key) - 1]
    const step = arrowKeys && ARROW_STEPS[key]
    if (step) return candidates.at((candidates.indexOf(candidate.value) + step) % candidates.length)
  }

  useEventListener('keydown', (event) => {
    const hasModifier = event.ctrlKey || event.metaKey || event.altKey
    if (hasModifier || event.defaultPrevented || isEditableTarget(event.target)) return
    const next = candidateFor(event.key)
    if (!next) return
    event.preventDefault()
    candidate.value = next
  })

  return candidate
}
