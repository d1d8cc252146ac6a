const ICONS: readonly [RegExp, string][] = [
  [/pdf/, 'icon-[solar--document-text-linear]'],
  [/^audio\//, 'icon-[solar--music-note-linear]'],
  [/^video\//, 'icon-[solar--videocamera-linear]'],
  [/^text\/|json|csv/, 'icon-[solar--file-text-linear]'],
  [/zip|compressed|tar/, 'icon-[solar--file-zip-linear]'],
]

export function mediaTypeIcon(mediaType: string | null | undefined): string {
  const type = mediaType?.toLowerCase() ?? ''
  return ICONS.find(([pattern]) => pattern.test(type))?.[1] ?? 'icon-[solar--file-linear]'
}

/** A short label such as PDF; null without a subtype. */
export function mediaTypeExtension(mediaType: string | null | undefined): string | null {
  const subtype = mediaType?.split('/')[1]?.split(';')[0] ?? ''
  return (
    subtype
      .replace(/^x-/, '')
      .replace(/^vnd\./, '')
      .split('.')
      .at(-1)
      ?.toUpperCase() || null
  )
}

/** The file name's extension if it is a common one, else that of the media type. */
export function attachmentExtension(file: {
  filename: string | null
  mediaType: string | null
}): string | null {
  const ending = file.filename?.match(/.\.([^.]*)$/)?.[1]?.trim() ?? ''
  return ending && ending.length <= 5 ? ending.toUpperCase() : mediaTypeExtension(file.mediaType)
}

export function isImageMediaType(mediaType: string | null | undefined): boolean {
  return mediaType?.toLowerCase().startsWith('image/') ?? false
}
