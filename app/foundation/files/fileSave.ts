import { desktopBridge } from '../platform/desktopBridge'
import { phoneShell } from '../platform/phoneShell'
import { withoutForbiddenCharacters } from './fileNames'

export interface SavedFile {
  platform: 'phone' | 'desktop'
  filename: string
  mimeType: string
  /** Phone: the file's address. */
  uri?: string
  /** Desktop: where it was saved. */
  path?: string
}

export type SaveFileResult =
  | { status: 'saved'; file: SavedFile | null }
  | { status: 'cancelled' }
  /** On an iPhone's home screen, a download opens a preview without a way back. There, people share the file. */
  | { status: 'unsaved'; file: File }

export interface SaveOptions {
  /** Folder inside the phone's documents. */
  nativeFolder?: string
}

export const EXPORT_SAVE_OPTIONS: SaveOptions = { nativeFolder: 'Zorvan/exports' }
export const ATTACHMENT_SAVE_OPTIONS: SaveOptions = { nativeFolder: 'Zorvan/downloads' }

export const EXPORT_MIME_TYPES: Record<string, string> = {
  md: 'text/markdown',
  txt: 'text/plain',
  pdf: 'application/pdf',
  html: 'text/html',
  json: 'application/json',
  csv: 'text/csv',
}

const UNKNOWN_TYPE = 'application/octet-stream'

/** Saves to the phone's documents, through the desktop's save dialog, or as a browser download. */
export async function saveBlob(
  blob: Blob,
  givenName: string,
  options: SaveOptions = {},
): Promise<SaveFileResult> {
  // Names may come from other users and become part of a path.
  const filename = withoutForbiddenCharacters(givenName)
  const mimeType = fileMimeType(blob, filename)
  const phone = phoneShell()
  if (phone) {
    const path = `${options.nativeFolder ?? 'Zorvan'}/${Date.now()}_${filename}`
    const uri = await phone.files.write(path, new Uint8Array(await blob.arrayBuffer()))
    return { status: 'saved', file: { platform: 'phone', filename, mimeType, uri } }
  }
  const desktop = desktopBridge()
  if (desktop?.io?.saveFile) {
    const path = await desktop.io.saveFile(filename, new Uint8Array(await blob.arrayBuffer()))
    return path
      ? { status: 'saved', file: { platform: 'desktop', filename, mimeType, path } }
      : { status: 'cancelled' }
  }
  if (navigator.standalone) return { status: 'unsaved', file: new File([blob], filename, { type: mimeType }) }
  download(blob, filename)
  return { status: 'saved', file: null }
}

export function fileMimeType(blob: Blob, filename: string) {
  const extension = filename.slice(filename.lastIndexOf('.') + 1).toLowerCase()
  return blob.type.split(';')[0]!.trim() || EXPORT_MIME_TYPES[extension] || UNKNOWN_TYPE
}

function download(blob: Blob, filename: string) {
  const link = document.createElement('a')
  // Browsers would add the type's extension to "Dockerfile".
  link.href = URL.createObjectURL(filename.includes('.') ? blob : blob.slice(0, blob.size, UNKNOWN_TYPE))
  link.download = filename
  document.body.append(link)
  link.click()
  link.remove()
  // Some browsers read the URL only after this task.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

export async function openSavedFile({ uri, path, mimeType }: SavedFile) {
  if (uri) await phoneShell()?.files.open(uri, mimeType)
  const problem = path && (await desktopBridge()?.io.openFile(path))
  if (problem) throw new Error(problem)
}

/** Doesn't throw if the share sheet is cancelled. */
export async function shareSavedFile({ uri, filename }: SavedFile) {
  if (uri)
    await phoneShell()
      ?.files.share(uri, filename)
      .catch(() => {})
}

export async function showSavedFileInFolder({ path }: SavedFile) {
  if (path) await desktopBridge()?.io.showInFolder(path)
}
