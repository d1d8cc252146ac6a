import {
  computed,
  type InjectionKey,
  inject,
  type MaybeRefOrGetter,
  provide,
  type Ref,
  ref,
  toValue,
} from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { usePreference } from '@/foundation/preferences/preferences'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import type { UploadedAttachment } from '@/server-state/sending/sendSnapshot'
import { useAttachmentNotices } from './attachments/useAttachmentNotices'
import { useComposerAttachments } from './attachments/useComposerAttachments'
import { useComposerBrain } from './brain/useComposerBrain'
import { useReasoningEffort } from './reasoning/useReasoningEffort'

export type ComposerSurface = 'chat' | 'council' | 'research'
export type ComposerDensity = 'compact' | 'expanded'

/** Why a control can't be used now. */
export interface ComposerControlBlock {
  kind: 'model' | 'mode'
  message: string
}

interface ContextOptions {
  files: Ref<readonly UploadedAttachment[]>
  draftId: MaybeRefOrGetter<string | undefined>
  /** Whether the next message is for a model, where it can also be for the members. */
  asking: Ref<boolean>
  isNew: MaybeRefOrGetter<boolean>
  alwaysAsks: MaybeRefOrGetter<boolean>
  surface: MaybeRefOrGetter<ComposerSurface>
  /** Model whose file rules apply instead of the selected one's. */
  attachmentsModelName: MaybeRefOrGetter<string | null | undefined>
  /** Id of the model mentioned in the text. */
  mentionedModelId: MaybeRefOrGetter<string | undefined>
}

const KEY: InjectionKey<ComposerContext> = Symbol('composer')

/** State shared by the composer's components. */
export function createComposerContext({
  files,
  draftId,
  asking,
  isNew,
  alwaysAsks,
  surface,
  attachmentsModelName,
  mentionedModelId,
}: ContextOptions) {
  const { allModels } = useSelectedModel()
  const mentionedModel = computed(() => {
    const id = toValue(mentionedModelId)
    return id ? allModels.value.find((model) => model.id === id) : undefined
  })
  const canChat = computed(() => toValue(surface) === 'chat' && !toValue(isNew) && !toValue(alwaysAsks))
  const effectiveAsking = computed(() => !canChat.value || asking.value)
  const attachments = useComposerAttachments({
    files,
    draftId,
    model() {
      const name = toValue(attachmentsModelName)
      return (name && allModels.value.find((model) => model.name === name)) || mentionedModel.value
    },
    modeBlock: () =>
      effectiveAsking.value
        ? null
        : { kind: 'mode', message: translate('attachments-are-not-available-in-comment-mode') },
    ...useAttachmentNotices(),
  })

  const context = {
    isNew: computed(() => toValue(isNew)),
    surface: computed(() => toValue(surface)),
    canChat,
    asking,
    effectiveAsking,
    webSearch: usePreference('composerWebSearch'),
    reasoning: useReasoningEffort(mentionedModel),
    mentionedModel,
    attachments,
    brain: useComposerBrain({ enabled: () => toValue(surface) === 'chat' }),
    sheetOpen: ref(false),
  }
  provide(KEY, context)
  return context
}

export type ComposerContext = ReturnType<typeof createComposerContext>

export function useComposerContext(): ComposerContext {
  const context = inject(KEY)
  if (!context) throw new Error('A part of the composer stands outside one')
  return context
}
