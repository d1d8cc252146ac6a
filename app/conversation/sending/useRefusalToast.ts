import { partitionAttachments } from '@/composer/attachments/attachmentRules'
import { useAttachmentNotices } from '@/composer/attachments/useAttachmentNotices'
import { translate } from '@/foundation/i18n/i18n'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { useModelDisplay } from '@/server-state/models/useModelDisplay'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import {
  resolveSendModel,
  SEND_VALIDATION_MESSAGE_KEYS,
  type SendValidationCode,
  type SubmittedMessage,
} from './sendValidation'

/** Says why a message can't be sent. For files, names the model's rule that they break. */
export function useRefusalToast() {
  const { toast } = useHapticToast()
  const { explain } = useAttachmentNotices()
  const { modelDisplayName } = useModelDisplay()
  const { currentModel, allModels } = useSelectedModel()

  return (code: SendValidationCode, submission: Pick<SubmittedMessage, 'mentions' | 'attachments'>) => {
    const [selectedModel, availableModels] = [currentModel.value, allModels.value]
    const model = resolveSendModel({ ...submission, selectedModel, availableModels })
    const [refused] = partitionAttachments(model?.attachmentConstraints, submission.attachments).rejected
    void toast.error(
      code === 'attachments-invalid' && refused
        ? explain(refused.rejection, modelDisplayName(model))
        : translate(SEND_VALIDATION_MESSAGE_KEYS[code]),
    )
  }
}
