import { translate } from '@/foundation/i18n/i18n'

const kindText = (key: string) => () => translate(`page.models.dialog.attachments-${key}`)

/** The first kind whose pattern fits a media type is its kind. */
const KINDS = [
  { key: 'images', pattern: /^image\//, label: kindText('images'), icon: 'icon-[solar--gallery-linear]' },
  { key: 'audio', pattern: /^audio\//, label: kindText('audio'), icon: 'icon-[solar--music-note-linear]' },
  { key: 'video', pattern: /^video\//, label: kindText('video'), icon: 'icon-[solar--videocamera-linear]' },
  {
    key: 'pdf',
    pattern: /^application\/pdf$/,
    label: () => 'PDF',
    icon: 'icon-[solar--document-text-linear]',
  },
  {
    key: 'word',
    pattern: /msword|wordprocessingml/,
    label: () => 'Word',
    icon: 'icon-[solar--document-linear]',
  },
  {
    key: 'excel',
    pattern: /ms-excel|spreadsheetml|csv/,
    label: () => 'Excel',
    icon: 'icon-[solar--chart-square-linear]',
  },
  {
    key: 'powerpoint',
    pattern: /ms-powerpoint|presentationml/,
    label: () => 'PowerPoint',
    icon: 'icon-[solar--presentation-graph-linear]',
  },
  {
    key: 'text',
    pattern: /^text\/|json|javascript|xml|rtf/,
    label: kindText('text'),
    icon: 'icon-[solar--code-linear]',
  },
]
const OTHER = { key: 'other', label: kindText('other'), icon: 'icon-[solar--paperclip-linear]' }

export function modelAttachmentKinds(mediaTypes: readonly string[]) {
  return [...new Set(mediaTypes.map((type) => KINDS.find(({ pattern }) => pattern.test(type)) ?? OTHER))]
}
