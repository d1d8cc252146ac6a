import { computed, shallowRef, watch } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { checkAttachment, partitionAttachments } from '../attachments/attachmentRules'
import type { ComposerAttachment } from '../attachments/ComposerAttachment'
import { useAttachmentNotices } from '../attachments/useAttachmentNotices'
import { useComposerContext } from '../composerContext'
import type { UploadedFile, UploadedFiles } from '../uploaded-files/useUploadedFiles'
import { changeOfRange, deletedAmong, type RangeChange } from './librarySelection'
import { useShiftRangeSelection } from './useShiftRangeSelection'

export interface LibraryRowState {
  isSelected: boolean
  /** Why it can't be selected. */
  refusal: string | null
  /** The effect of a Shift-click. */
  pending: RangeChange<unknown>['mode'] | null
}

/**
 * Stores the selection as changes to the composer's files, so that running uploads count towards the
 * model's limits and the order of files is kept.
 */
export function useLibrarySelection({ files, query }: UploadedFiles) {
  const { items, constraints, modelName, remove } = useComposerContext().attachments
  const { toast } = useHapticToast()
  const { explain, onAutoRemoved } = useAttachmentNotices()
  const added = shallowRef<ComposerAttachment[]>([])
  const removed = shallowRef<ComposerAttachment[]>([])
  const selection = computed(() => [
    ...without(items.value, removed.value),
    ...without(added.value, items.value),
  ])

  const listed = computed(() => files.value.map(toAttachment))
  const { isShiftHeld, anchorId, range, rangeTo, point, unpoint } = useShiftRangeSelection(listed)
  const changeOf = (rows: ComposerAttachment[]) => changeOfRange(constraints.value, selection.value, rows)
  const preview = computed(() => range.value && changeOf(range.value))

  function apply({ mode, changed }: RangeChange<ComposerAttachment>) {
    const [gaining, losing] = mode === 'select' ? [added, removed] : [removed, added]
    gaining.value = [...gaining.value, ...changed]
    losing.value = without(losing.value, changed)
  }

  // The composer has already removed its rejected files and shown a notice.
  watch(
    constraints,
    (rules) => {
      const changed = partitionAttachments(rules, selection.value).rejected.map(({ file }) => file)
      if (!changed.length) return
      apply({ mode: 'deselect', changed })
      onAutoRemoved(changed, modelName.value)
    },
    { flush: 'post' },
  )

  // Deselects files that were deleted elsewhere: they have no row, and the message would be rejected.
  watch([files, query.isFetching], ([listedNow, isFetching], [listedBefore, wasFetching]) => {
    if (isFetching || !wasFetching || query.isError.value) return
    const deleted = deletedAmong(idsOf(selection.value.filter(({ status }) => status === 'ready')), {
      before: idsOf(listedBefore),
      after: idsOf(listedNow),
      hasMore: query.hasNextPage.value,
    })
    if (!deleted.length) return
    added.value = added.value.filter(({ id }) => !deleted.includes(id))
    for (const id of deleted) remove(id)
    toast.info(translate('attachments-removed-as-deleted'))
  })

  function stateOf(file: UploadedFile): LibraryRowState {
    const isSelected = has(selection.value, file)
    const rejection = isSelected ? null : checkAttachment(constraints.value, selection.value, file).rejection
    return {
      isSelected,
      refusal: rejection && explain(rejection, modelName.value),
      pending: preview.value && has(preview.value.changed, file) ? preview.value.mode : null,
    }
  }

  function press(file: UploadedFile, { shiftKey }: MouseEvent) {
    const rows = shiftKey || isShiftHeld.value ? rangeTo(file.id) : null
    if (rows) return apply(changeOf(rows))
    apply({ mode: has(selection.value, file) ? 'deselect' : 'select', changed: [toAttachment(file)] })
    anchorId.value = file.id
  }

  return { selection, isShiftHeld, stateOf, press, point, unpoint }
}

const idsOf = (files: readonly { id: string }[]) => files.map(({ id }) => id)

const has = (files: readonly { id: string }[], { id }: { id: string }) => files.some((file) => file.id === id)

const without = (files: readonly ComposerAttachment[], others: readonly ComposerAttachment[]) =>
  files.filter((file) => !has(others, file))

function toAttachment(file: UploadedFile): ComposerAttachment {
  const { id, filename, extension, displayName, mediaType, sizeBytes, url } = file
  return { id, name: filename ?? extension ?? displayName, mediaType, sizeBytes, url, status: 'ready' }
}
