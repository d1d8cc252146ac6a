import { computed, type InjectionKey, inject, type MaybeRefOrGetter, provide, ref, toValue, watch } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { useAttachmentNotices } from './attachments/useAttachmentNotices'
import { useComposerAttachments } from './attachments/useComposerAttachments'
import { useComposerBrain } from './brain/useComposerBrain'
import { useReasoningEffort } from './reasoning/useReasoningEffort'
import { useAskingToggle } from './toolbar/useAskingToggle'
import { useWebSearchToggle } from './toolbar/useWebSearchToggle'

export type ComposerSurface = 'chat' | 'council' | 'research'
export type ComposerDensity = 'compact' | 'expanded'

/** Why a control can't be used now. */
export interface ComposerControlBlock {
  kind: 'model' | 'mode'
  message: string
}

interface ContextOptions {
  isNew: MaybeRefOrGetter<boolean>
  surface: MaybeRefOrGetter<ComposerSurface>
  /** Whose rules the files follow, instead of the asked model's. */
  attachmentsModelName: MaybeRefOrGetter<string | null | undefined>
  /** Of the model that the text mentions. */
  mentionedModelId: MaybeRefOrGetter<string | undefined>
}

const KEY: InjectionKey<ComposerContext> = Symbol('composer')

/** What the parts of one composer share. */
export function createComposerContext({
  isNew,
  surface,
  attachmentsModelName,
  mentionedModelId,
}: ContextOptions) {
  const { allModels, currentModel } = useSelectedModel()
  const asking = useAskingToggle()
  const mentionedModel = computed(() => {
    const id = toValue(mentionedModelId)
    return id ? allModels.value.find((model) => model.id === id) : undefined
  })
  const effectiveAsking = computed(() => toValue(isNew) || toValue(surface) !== 'chat' || asking.value.value)
  const attachments = useComposerAttachments({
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
  watch(asking.value, attachments.clearAll)

  const context = {
    isNew: computed(() => toValue(isNew)),
    surface: computed(() => toValue(surface)),
    effectiveAsking,
    asking,
    webSearch: useWebSearchToggle(),
    reasoning: useReasoningEffort(mentionedModel),
    mentionedModel,
    targetModel: computed(() => mentionedModel.value ?? currentModel.value),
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
