import type { BrainEntry } from '@api/records'
import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { type RouteLocationNormalized, useRouter } from 'vue-router'
import { useAuthState } from '@/session/state/useAuthState'
import { type EntryDraft, isChanged } from './entryDraft'

/**
 * The edit of one entry. Every way to leave an entry changes the address, so one navigation guard
 * asks before any of them drops the edit: closing, expanding, another entry, a link, Back.
 */
export function useEntryDraft(entryAt: (route: RouteLocationNormalized) => string | null) {
  const { status } = useAuthState()
  const draft = ref<EntryDraft | null>(null)
  const hasUnsavedDraft = computed(() => !!draft.value && isChanged(draft.value))
  const answerQuestion = shallowRef<((discards: boolean) => void) | null>(null)

  function begin({ entryId, title, content }: BrainEntry) {
    draft.value = { base: { entryId, title, content }, title, content }
  }

  function end() {
    draft.value = null
    answer(true)
  }

  /** Ends the edit, after asking if anything would be lost. False when the person goes on editing. */
  async function discard() {
    answer(false)
    const agrees =
      !hasUnsavedDraft.value ||
      (await new Promise<boolean>((resolve) => {
        answerQuestion.value = resolve
      }))
    if (agrees) end()
    return agrees
  }

  function answer(discards: boolean) {
    answerQuestion.value?.(discards)
    answerQuestion.value = null
  }

  const removeGuard = useRouter().beforeEach((to) => {
    if (!draft.value || entryAt(to) === draft.value.base.entryId) return
    return status.value === 'anonymous' ? end() : discard()
  })
  useEventListener('beforeunload', (event) => {
    if (hasUnsavedDraft.value) event.preventDefault()
  })
  onScopeDispose(() => {
    removeGuard()
    end()
  })

  return {
    draft,
    hasUnsavedDraft,
    isAsking: computed(() => !!answerQuestion.value),
    begin,
    end,
    discard,
    answer,
  }
}
