import {
  computed,
  type MaybeRefOrGetter,
  onScopeDispose,
  type Ref,
  shallowRef,
  toValue,
  useId,
  watch,
} from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { type SelectableModel, useSelectedModel } from '@/models/selection/useSelectedModel'
import { onAssetDeleted, useUploadAttachmentMutation } from '@/server-state/assets/assets'
import { useModelDisplay } from '@/server-state/models/useModelDisplay'
import type { UploadedAttachment } from '@/server-state/sending/sendSnapshot'
import { useAuthState } from '@/session/state/useAuthState'
import type { ComposerControlBlock } from '../composerContext'
import { type AttachmentRejection, checkAttachment, partitionAttachments } from './attachmentRules'
import { createAttachmentUploads } from './attachmentUploads'
import type { ComposerAttachment } from './ComposerAttachment'
import { leaveUploads, openUploads, takeInterrupted, uploadedOf } from './draftUploads'
import { fingerprintOf, withMediaType } from './pickedFile'

export type AttachmentRejectionReport =
  | { kind: 'blocked'; block: ComposerControlBlock; names: string[] }
  | { kind: 'refused'; files: { name: string; rejection: AttachmentRejection }[] }

interface ComposerAttachmentsOptions {
  /** The draft's uploaded files. A new array means that another draft was opened. */
  files: Ref<readonly UploadedAttachment[]>
  /** Id of the draft, whose uploads continue while another one is open. */
  draftId?: MaybeRefOrGetter<string | undefined>
  /** The model whose rules apply. Default: the selected one. */
  model?: MaybeRefOrGetter<SelectableModel | null | undefined>
  /** Set while the composer accepts no files at all. */
  modeBlock?: MaybeRefOrGetter<ComposerControlBlock | null>
  onRejected?: (report: AttachmentRejectionReport, modelName: string) => void
  /** Called with files removed because the model that was picked doesn't accept them. */
  onAutoRemoved?: (removed: ComposerAttachment[], modelName: string) => void
  /** Called with the names of files whose upload was interrupted by closing the page. */
  onInterrupted?: (names: string[]) => void
}

/** The attachments of a composer, checked against the model's rules. */
export function useComposerAttachments(options: ComposerAttachmentsOptions) {
  const { currentModel, picks } = useSelectedModel()
  const { mutateAsync } = useUploadAttachmentMutation()
  const { modelDisplayName } = useModelDisplay()
  const haptics = useHaptics()
  const createUploads = () =>
    createAttachmentUploads({
      upload: (file, signal) => mutateAsync({ file, signal }),
    })
  const ownId = useId()
  const draftId = computed(() => toValue(options.draftId) ?? ownId)
  const uploads = shallowRef(openUploads(draftId.value, createUploads))
  const items = computed(() => uploads.value.items.value)

  const model = computed(() => toValue(options.model) ?? currentModel.value)
  const modelName = computed(() => {
    const { displayName, name } = model.value
    return displayName ? modelDisplayName(model.value) : name
  })
  const constraints = computed(() => model.value.attachmentConstraints ?? null)
  const block = computed<ComposerControlBlock | null>(() => {
    const modeBlock = toValue(options.modeBlock)
    if (modeBlock || constraints.value) return modeBlock ?? null
    return {
      kind: 'model',
      message: translate('model-doesnt-support-attachments', { model: modelName.value }),
    }
  })

  function addFiles(offered: readonly File[]) {
    if (!offered.length) return
    if (block.value) {
      const names = offered.map(({ name }) => name)
      options.onRejected?.({ kind: 'blocked', block: block.value, names }, modelName.value)
      return
    }
    const accepted = new Map<string, File>()
    const refused: { name: string; rejection: AttachmentRejection }[] = []
    const others = () => [...items.value, ...[...accepted.values()].map(asTested)]
    for (const offer of offered) {
      const file = withMediaType(offer, constraints.value?.allowedMimeTypes ?? [])
      const fingerprint = fingerprintOf(file)
      if (uploads.value.isHeld(file) || accepted.has(fingerprint)) continue
      const { rejection } = checkAttachment(constraints.value, others(), asTested(file))
      if (rejection) refused.push({ name: file.name, rejection })
      else accepted.set(fingerprint, file)
    }
    if (refused.length) options.onRejected?.({ kind: 'refused', files: refused }, modelName.value)
    if (!accepted.size) return
    haptics.tap()
    uploads.value.add([...accepted.values()])
  }

  /** Replaces the list and shows a notice about rejected files. */
  function set(next: readonly ComposerAttachment[]) {
    const { accepted, rejected } = partitionAttachments(constraints.value, next)
    uploads.value.keepOnly(accepted)
    const files = rejected.map(({ file: { name }, rejection }) => ({ name, rejection }))
    if (files.length) options.onRejected?.({ kind: 'refused', files }, modelName.value)
  }

  function keepAccepted() {
    const { accepted, rejected } = partitionAttachments(constraints.value, items.value)
    if (!rejected.length) return
    uploads.value.keepOnly(accepted)
    options.onAutoRemoved?.(
      rejected.map(({ file }) => file),
      modelName.value,
    )
  }
  // Only when the person picks or mentions a model, not when another text or conversation brings one along.
  watch(
    [options.files, picks, () => toValue(options.model)?.id],
    ([files], [before]) => files === before && keepAccepted(),
    { flush: 'post' },
  )
  let reported: readonly UploadedAttachment[] = []
  watch(
    [options.files, draftId],
    ([files, id]) => {
      if (files === reported) return
      reported = files
      const previous = uploads.value
      const next = openUploads(id, createUploads)
      const isUploaded = (id: string) => files.some((file) => file.id === id)
      const held = next.items.value.filter(({ id, status }) => status !== 'ready' || isUploaded(id))
      const others = files.filter(({ id }) => !held.some((item) => item.id === id))
      next.keepOnly([...held, ...others.map((file) => ({ ...file, status: 'ready' as const }))])
      uploads.value = next
      if (next !== previous) leaveUploads(previous)
    },
    { immediate: true },
  )
  // Synchronous, since another draft may be opened next.
  watch(
    () => uploadedOf(uploads.value.items.value),
    (ready) => {
      if (ready.length === reported.length && ready.every(({ id }, index) => id === reported[index]?.id))
        return
      reported = ready
      options.files.value = ready
    },
    { flush: 'sync' },
  )
  onAssetDeleted((id) => uploads.value.remove(id))
  onScopeDispose(() => leaveUploads(uploads.value))
  const interrupted = takeInterrupted(useAuthState().uid.value)
  if (interrupted.length) options.onInterrupted?.(interrupted)

  /** Hidden while the mode accepts no files. */
  const shown = computed(() => (toValue(options.modeBlock) ? [] : items.value))

  return {
    items: shown,
    constraints,
    modelName,
    block,
    sendable: computed(() => uploadedOf(shown.value)),
    /** True if a file is uploading or has failed. */
    isBusy: computed(() => shown.value.some(({ status }) => status !== 'ready')),
    addFiles,
    set,
    clear: () => toValue(options.modeBlock) || uploads.value.keepOnly([]),
    retry: (id: string) => uploads.value.retry(id),
    remove(id: string) {
      uploads.value.remove(id)
      haptics.tap()
    },
  }
}

const asTested = ({ type, size }: File) => ({ mediaType: type, sizeBytes: size })
