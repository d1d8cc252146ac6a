import type { BrainEntry } from '@api/records'
import { until } from '@vueuse/core'
import { computed, onScopeDispose, shallowRef } from 'vue'
import { type RouteLocationNormalized, useRouter } from 'vue-router'
import type { FormDraft } from '@/session/form-drafts/useFormDraft'
import { useAuthState } from '@/session/state/useAuthState'

export type EntryDraft = FormDraft<Pick<BrainEntry, 'title' | 'content'>>

/**
 * The entry that is being edited. Every way to leave it changes the URL, so a single navigation guard asks
 * before its draft is dropped.
 */
export function useEntryDraft(entryAt: (route: RouteLocationNormalized) => string | null) {
  const { status } = useAuthState()
  const edited = shallowRef<{ entryId: string; draft: EntryDraft } | null>(null)
  const hasUnsavedDraft = computed(() => !!edited.value?.draft.hasDraft.value)
  const answerQuestion = shallowRef<((discards: boolean) => void) | null>(null)

  /** The draft stays in the storage. */
  function leave() {
    edited.value = null
    answer(true)
  }

  function end() {
    edited.value?.draft.forget()
    leave()
  }

  /** Ends the edit, after asking if there is an unsaved draft. Returns false if the user cancels. */
  async function discard() {
    answer(false)
    // Whether there is one depends on the outcome of a running save.
    await until(() => edited.value?.draft.isSaving.value).not.toBe(true)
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
    if (!edited.value || entryAt(to) === edited.value.entryId) return
    return status.value === 'anonymous' ? leave() : discard()
  })
  onScopeDispose(() => {
    removeGuard()
    leave()
  })

  return {
    edited,
    hasUnsavedDraft,
    isAsking: computed(() => !!answerQuestion.value),
    leave,
    end,
    discard,
    answer,
  }
}
