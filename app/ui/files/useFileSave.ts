import { shortFileName } from '@/foundation/files/fileNames'
import {
  openSavedFile,
  type SavedFile,
  type SaveOptions,
  saveBlob,
  shareSavedFile,
  showSavedFileInFolder,
} from '@/foundation/files/fileSave'
import { translate } from '@/foundation/i18n/i18n'
import { errorText } from '../errors/errorText'
import { useHapticToast } from '../toast/useHapticToast'

const TOAST_MS = 8000
/** The file is gone with the toast. */
const UNSAVED_TOAST_MS = 30_000

const FILE_NAME_CLASSES = { content: 'min-w-0', title: 'wrap-anywhere' }

/** Saves a file and shows a toast with an action to open or share it, where possible. Throws if saving fails. */
export function useFileSave() {
  const { toast } = useHapticToast()

  async function attempt(action: () => Promise<void>) {
    try {
      await action()
    } catch (error) {
      toast.error(errorText(error))
    }
  }

  async function open(file: SavedFile) {
    try {
      await openSavedFile(file)
    } catch (error) {
      if (file.platform === 'desktop') throw error
      await shareSavedFile(file)
    }
  }

  function tellSaved(file: SavedFile) {
    const isPhone = file.platform === 'phone'
    toast.success(translate('file-saved-named', { name: shortFileName(file.filename) }), {
      duration: TOAST_MS,
      classes: FILE_NAME_CLASSES,
      action: { label: translate('open'), onClick: () => void attempt(() => open(file)) },
      cancel: {
        label: translate(isPhone ? 'share' : 'show-in-folder'),
        onClick: () => void attempt(() => (isPhone ? shareSavedFile(file) : showSavedFileInFolder(file))),
      },
    })
  }

  function offerToShare(file: File) {
    toast.info(translate('file-ready-named', { name: shortFileName(file.name) }), {
      duration: UNSAVED_TOAST_MS,
      classes: FILE_NAME_CLASSES,
      action: {
        label: translate('share'),
        onClick: () => void attempt(() => navigator.share({ files: [file] })),
      },
    })
  }

  return {
    async saveFile(blob: Blob, filename: string, options?: SaveOptions) {
      const result = await saveBlob(blob, filename, options)
      if (result.status === 'unsaved') offerToShare(result.file)
      else if (result.status === 'saved' && result.file) tellSaved(result.file)
      return result
    },
  }
}
