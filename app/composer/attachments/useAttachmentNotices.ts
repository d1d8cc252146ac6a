import { shortFileName, withoutForbiddenCharacters } from '@/foundation/files/fileNames'
import { isolate, translate, useLocale } from '@/foundation/i18n/i18n'
import { useHapticToast } from '@/ui/toast/useHapticToast'
import { type AttachmentRejection, groupAttachmentRejections } from './attachmentRules'
import { attachmentRejectionMessage } from './attachmentView'
import type { ComposerAttachment } from './ComposerAttachment'
import type { AttachmentRejectionReport } from './useComposerAttachments'

/** More names than these are only counted. */
const LISTED_NAMES = 3

/** Shows notices about rejected files. */
export function useAttachmentNotices() {
  const { toast } = useHapticToast()
  const { locale } = useLocale()

  function listOf(names: string[]) {
    if (names.length > LISTED_NAMES) {
      return translate('attachment-n-files', names.length)
    }
    const shown = names.map((name) => isolate(shortFileName(withoutForbiddenCharacters(name))))
    return new Intl.ListFormat(locale.value.language, { style: 'long', type: 'conjunction' }).format(shown)
  }

  function explain(rejection: AttachmentRejection, model: string) {
    const { key, values } = attachmentRejectionMessage(rejection)
    const count = Number(values.count ?? 1)
    return translate(key, { ...values, model, count }, count)
  }

  return {
    explain,
    onRejected(report: AttachmentRejectionReport, model: string) {
      if (report.kind === 'blocked') return void toast.info(report.block.message)
      for (const { names, rejection } of groupAttachmentRejections(report.files)) {
        const reason = explain(rejection, model)
        toast.info(translate('attachments-not-added', { files: listOf(names), reason }))
      }
    },
    onInterrupted(names: string[]) {
      const reason = translate('attachment-upload-interrupted')
      toast.info(translate('attachments-not-added', { files: listOf(names), reason }))
    },
    onAutoRemoved: (_removed: ComposerAttachment[], model: string) =>
      void toast.info(translate('attachments-removed-for-model', { model })),
  }
}
