import { whenever } from '@vueuse/core'
import { computed, onScopeDispose } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { isBrainNotFound } from '@/server-state/brain/brainErrors'
import { useDeleteBrainEntryMutation, useUpdateBrainEntryMutation } from '@/server-state/brain/brainMutations'
import { useBrainEntryQuery } from '@/server-state/brain/brainQueries'
import { errorText } from '@/ui/errors/errorText'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { useBrainWorkspace } from '../workspace/useBrainWorkspace'
import { canSave, changesOf, type EntryTexts } from './entryDraft'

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
  edit.resume(entryId)
  const draft = computed(() => (edit.draft.value?.base.entryId === entryId ? edit.draft.value : null))
  const isArchived = computed(() => !!entry.value?.archived)
  const isSavable = computed(
    () => !!draft.value && !notFound.value && !isArchived.value && canSave(draft.value),
  )
  const unsaved = computed(() => {
    if (!draft.value || !entry.value || update.isPending.value) return []
    const changes = Object.entries(changesOf(draft.value)) as [keyof EntryTexts, string][]
    return changes.filter(([name, text]) => entry.value![name] !== text).map(([name]) => name)
  })
  /** True if saving would overwrite somebody else's changes. */
  const isOverwriting = computed(() =>
    unsaved.value.some((name) => entry.value![name] !== draft.value!.base[name]),
  )
  // After a lost response the entry itself tells that it was saved.
  whenever(() => update.isError.value && isSavable.value && !unsaved.value.length, edit.end)
  // Unsaved text is kept until the user discards it.
  whenever(() => draft.value && isArchived.value && !edit.hasUnsavedDraft.value, edit.end)

  async function save() {
    const saved = draft.value
    if (!saved || !isSavable.value || update.isPending.value) return
    try {
      await update.mutateAsync({ entryId, brainId, data: changesOf(saved) })
      if (edit.draft.value === saved) edit.end()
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
    isSavable,
    isOverwriting,
    isSaving: update.isPending,
    isDeleting: deletion.isPending,
    save: () => edit.save(save),
    remove,
  }
}
