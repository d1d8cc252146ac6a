/** Texts that browsers often don't know by their ending. */
const TEXT_ENDING =
  /\.(?:txt|md|markdown|csv|tsv|log|json|ya?ml|toml|ini|env|xml|sql|sh|py|rb|rs|go|java|kt|swift|c|h|cpp|cs|php|vue|svelte|[jt]sx?)$/i

/** Gives a type to a file that came without one, so that model and service see the same. */
export function withMediaType(file: File): File {
  if (file.type) return file
  const type = TEXT_ENDING.test(file.name) ? 'text/plain' : 'application/octet-stream'
  return new File([file], file.name, { type, lastModified: file.lastModified })
}

/** The same for the same file, however often it is offered. */
export const fingerprintOf = ({ name, size, lastModified, type }: File) =>
  [name, size, lastModified, type].join('|')

/** The files of a drop or of the clipboard; folders can't be read as one. */
export function filesOf(transfer: DataTransfer | null): File[] {
  return [...(transfer?.items ?? [])]
    .filter((item) => item.kind === 'file' && !item.webkitGetAsEntry()?.isDirectory)
    .flatMap((item) => item.getAsFile() ?? [])
}
