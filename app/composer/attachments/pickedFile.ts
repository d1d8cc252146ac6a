import { matchesAllowedMediaType } from './attachmentRules'

/** Text files with wrong or missing media types on some systems: `.ts` may be a video. */
const TEXT_ENDINGS =
  'txt md markdown csv tsv log json yaml yml toml ini env xml sql sh py rb rs go java kt swift c h cpp cs php vue svelte js jsx ts tsx'.split(
    ' ',
  )
const isPlainText = (name: string) => TEXT_ENDINGS.includes(name.split('.').pop()!.toLowerCase())

/** Corrects a file's media type. */
export function withMediaType(file: File, allowed: readonly string[]): File {
  const { name, lastModified } = file
  if (file.type && (!isPlainText(name) || matchesAllowedMediaType(file.type, allowed))) return file
  const type = isPlainText(name) ? 'text/plain' : 'application/octet-stream'
  return new File([file], name, { type, lastModified })
}

/** Value of the file input's `accept`. */
export function pickableTypes(allowed: readonly string[]): string {
  const endings = matchesAllowedMediaType('text/plain', allowed) ? TEXT_ENDINGS : []
  return [...allowed, ...endings.map((ending) => `.${ending}`)].join(',')
}

/** Identifies a file. */
export const fingerprintOf = ({ name, size, lastModified }: File) => [name, size, lastModified].join('|')

const isFolder = (item: DataTransferItem) => item.webkitGetAsEntry()?.isDirectory === true

export const carriesFolder = (transfer: DataTransfer | null) => [...(transfer?.items ?? [])].some(isFolder)

/** The files of a drop or paste, without folders. */
export function filesOf(transfer: DataTransfer | null): File[] {
  return [...(transfer?.items ?? [])]
    .filter((item) => item.kind === 'file' && !isFolder(item))
    .flatMap((item) => item.getAsFile() ?? [])
}
