import { ENTRY_LIMITS } from '@api/entryLimits'
import type { BrainEntry } from '@api/records'
import { whenever } from '@vueuse/core'
import { computed, onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { isBrainNotFound } from '@/server-state/brain/brainErrors'
import { useDeleteBrainEntryMutation, useUpdateBrainEntryMutation } from '@/server-state/brain/brainMutations'
import { useBrainEntryQuery } from '@/server-state/brain/brainQueries'
import { useFormDraft } from '@/session/form-drafts/useFormDraft'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useBrainWorkspace } from '../useBrainWorkspace'

const textsOf = (entry?: BrainEntry) => ({ title: entry?.title ?? '', content: entry?.content ?? '' })

/** Reads, saves and deletes one entry of the open Brain. */
export function useInspectedEntry(entryId: string, onDeleted: () => void) {
  const { brainId, isGone, graphQuery, edit } = useBrainWorkspace()
  const { toast } = useHapticToast()
  const query = useBrainEntryQuery(entryId)
  const update = useUpdateBrainEntryMutation()
  const deletion = useDeleteBrainEntryMutation()
  let isShown = true
  onScopeDispose(() => {
    isShown = false
  })

  // Entries have no Brain id, so the graph is used to check that the entry belongs to this Brain.
  const isListed = computed(() => graphQuery.data.value?.nodes.some(({ id }) => id === entryId))
  const isBeingListed = computed(() => !isListed.value && graphQuery.isFetching.value)
  const isOwnDeletion = computed(() => deletion.isPending.value || deletion.isSuccess.value)
  const notFound = computed(
    () =>
      !isOwnDeletion.value &&
      (isGone.value ||
        isBrainNotFound(query.error.value) ||
        (isListed.value === false && !isBeingListed.value)),
  )
  const entry = computed(() => (notFound.value || isBeingListed.value ? undefined : query.data.value))

  const draft = useFormDraft({ form: `memory:${entryId}`, fields: textsOf, query })
  const { values, changes, hasDraft, isSaving } = draft
  const isEditing = computed(() => edit.edited.value?.entryId === entryId)
  function begin() {
    update.reset()
    edit.edited.value = { entryId, draft }
  }
  // Goes on after a reload, an expired session or a change of the layout.
  if (isEditing.value || hasDraft.value) begin()

  const isArchived = computed(() => !!entry.value?.archived)
  const isSavable = computed(() => {
    const { title = '', content = '' } = changes.value
    return (
      !notFound.value &&
      !isArchived.value &&
      Object.keys(changes.value).length > 0 &&
      !!values.title.trim() &&
      !!values.content.trim() &&
      title.trim().length <= ENTRY_LIMITS.title &&
      content.length <= ENTRY_LIMITS.content
    )
  })
  // After a lost response the entry itself tells that it was saved. An archived one can't be edited, but a
  // text stays until its writer discards it.
  whenever(() => isEditing.value && !hasDraft.value && (update.isError.value || isArchived.value), edit.end)

  async function save() {
    if (!isSavable.value || isSaving.value) return
    try {
      await draft.save(({ title, ...data }) =>
        update.mutateAsync({
          entryId,
          brainId,
          data: { ...data, ...(title !== undefined && { title: title.trim() }) },
        }),
      )
      if (isEditing.value) edit.leave()
      void toast.success(translate('brain-entry-saved'))
    } catch (error) {
      void toast.error(errorText(error))
    }
  }

  async function remove() {
    try {
      await deletion.mutateAsync({ entryId, brainId })
      void toast.success(translate('brain-entry-deleted'))
      if (isShown) onDeleted()
    } catch (error) {
      void toast.error(errorText(error))
    }
  }

  return {
    query,
    entry,
    notFound,
    draft,
    isEditing,
    begin,
    isSavable,
    isDeleting: deletion.isPending,
    save,
    remove,
  }
}
