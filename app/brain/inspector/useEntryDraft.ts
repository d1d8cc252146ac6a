import type { BrainEntry } from '@api/records'
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { type RouteLocationNormalized, useRouter } from 'vue-router'
import { useFormCopy } from '@/session/form-drafts/useFormDraft'
import { useAuthState } from '@/session/state/useAuthState'
import { type EntryDraft, isChanged } from './entryDraft'

/** The edit is stored, so that it survives a reload or an expired session. */
const copyOf = (entryId: string) =>
  useFormCopy<{ draft: EntryDraft | null }>(`memory:${entryId}`, { draft: null })

/**
 * The edit of one entry. Every way to leave it changes the URL, so a single navigation guard asks before
 * the edit is dropped.
 */
export function useEntryDraft(entryAt: (route: RouteLocationNormalized) => string | null) {
  const { status } = useAuthState()
  const draft = ref<EntryDraft | null>(null)
  const hasUnsavedDraft = computed(() => !!draft.value && isChanged(draft.value))
  const answerQuestion = shallowRef<((discards: boolean) => void) | null>(null)
  let copy: ReturnType<typeof copyOf> | undefined
  let saving: Promise<unknown> | undefined

  watch(
    draft,
    (edited) => {
      if (edited) copy?.write({ draft: isChanged(edited) ? { ...edited } : null })
    },
    { deep: true },
  )

  function begin({ entryId, title, content }: BrainEntry) {
    copy = copyOf(entryId)
    draft.value = { base: { entryId, title, content }, title, content }
  }

  /** Goes on with an edit that was interrupted. */
  function resume(entryId: string) {
    if (draft.value) return
    copy = copyOf(entryId)
    draft.value = copy.restore().draft
  }

  function leave() {
    draft.value = null
    answer(true)
  }

  function end() {
    if (draft.value) copy?.write({ draft: null })
    leave()
  }

  /** Ends the edit, after asking if there are unsaved changes. Returns false if the user cancels. */
  async function discard() {
    answer(false)
    // Unsaved changes depend on the outcome of a running save.
    await saving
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
    return status.value === 'anonymous' ? leave() : discard()
  })
  onScopeDispose(() => {
    removeGuard()
    leave()
  })

  return {
    draft,
    hasUnsavedDraft,
    isAsking: computed(() => !!answerQuestion.value),
    begin,
    resume,
    end,
    discard,
    answer,
    /** `discard` waits for its outcome. */
    async save(save: () => Promise<unknown>) {
      saving = save()
      await saving
      saving = undefined
    },
  }
}
