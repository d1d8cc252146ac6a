import { useTimeoutFn } from '@vueuse/core'
import { computed, type Ref, ref, watch } from 'vue'
import { FINDER_QUESTIONS, type FinderAnswers, type FinderOptionId } from './finderQuestions'

/** Long enough to see the chosen option pressed. */
const ADVANCE_DELAY_MS = 160

/** One step per question, then the results. Going back keeps the answers. */
export function useFinderSteps({ isOpen }: { isOpen: Ref<boolean> }) {
  const step = ref(0)
  const answers = ref<Partial<FinderAnswers>>({})
  const question = computed(() => FINDER_QUESTIONS[step.value])
  const advance = useTimeoutFn(() => step.value++, ADVANCE_DELAY_MS, { immediate: false })
  watch(isOpen, advance.stop)

  function goTo(earlierStep: number) {
    advance.stop()
    step.value = earlierStep
  }

  return {
    step,
    answers,
    question,
    finalAnswers: computed(() => {
      const { focus, rigor } = answers.value
      return !question.value && focus && rigor ? { focus, rigor } : null
    }),
    choose(optionId: FinderOptionId) {
      if (!question.value) return
      answers.value = { ...answers.value, [question.value.key]: optionId }
      advance.start()
    },
    goTo,
    restart() {
      goTo(0)
      answers.value = {}
    },
  }
}
