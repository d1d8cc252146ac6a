import { shortFileName } from '@/foundation/files/fileNames'
import {
  openSavedFile,
  type SavedFile,
  type SaveFileResult,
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

interface NamedBlob {
  blob: Blob
  filename: string
}

/** Saves files and shows toasts with an action to open or share them, where possible. Throws if saving fails. */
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

  function offerToShare(files: File[]) {
    const name = files.map((file) => shortFileName(file.name)).join(', ')
    toast.info(translate('file-ready-named', { name }), {
      duration: UNSAVED_TOAST_MS,
      classes: FILE_NAME_CLASSES,
      action: { label: translate('share'), onClick: () => void attempt(() => navigator.share({ files })) },
    })
  }

  /** Saves one after the other until the user cancels. What can only be shared is shared together. */
  async function saveFiles(files: Iterable<NamedBlob> | AsyncIterable<NamedBlob>, options?: SaveOptions) {
    const unsaved: File[] = []
    let result: SaveFileResult = { status: 'cancelled' }
    for await (const { blob, filename } of files) {
      result = await saveBlob(blob, filename, options)
      if (result.status === 'cancelled') break
      if (result.status === 'unsaved') unsaved.push(result.file)
      else if (result.file) tellSaved(result.file)
    }
    if (unsaved.length) offerToShare(unsaved)
    return result
  }

  return {
    saveFiles,
    saveFile: (blob: Blob, filename: string, options?: SaveOptions) =>
      saveFiles([{ blob, filename }], options),
  }
}
