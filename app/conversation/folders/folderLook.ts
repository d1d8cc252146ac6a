import { isFolderColor, isFolderIcon } from '@api/folderLook'
import type { Folder } from '@api/records'

export const FOLDER_COLORS = {
  Orange: '#F97316',
  Yellow: '#EAB308',
  Green: '#22C55E',
  Cyan: '#06B6D4',
  Blue: '#3B82F6',
  Purple: '#A855F7',
  Pink: '#EC4899',
}

/** Whole class names, so that the style build finds them; folders store them. */
export const FOLDER_ICONS = {
  folder: 'icon-[solar--folder-bold]',
  'folder-open': 'icon-[solar--folder-open-bold]',
  document: 'icon-[solar--document-bold]',
  dollar: 'icon-[solar--dollar-bold]',
  cart: 'icon-[solar--cart-bold]',
  pen: 'icon-[solar--pen-bold]',
  settings: 'icon-[solar--settings-bold]',
  code: 'icon-[solar--code-bold]',
  music: 'icon-[solar--music-note-bold]',
  building: 'icon-[solar--buildings-bold]',
  graph: 'icon-[solar--graph-bold]',
  lightbulb: 'icon-[solar--lightbulb-bold]',
  graduation: 'icon-[solar--square-academic-cap-bold]',
  heart: 'icon-[solar--heart-bold]',
  star: 'icon-[solar--star-bold]',
  home: 'icon-[solar--home-bold]',
  user: 'icon-[solar--user-bold]',
  users: 'icon-[solar--users-group-rounded-bold]',
  calendar: 'icon-[solar--calendar-bold]',
  clock: 'icon-[solar--clock-circle-bold]',
  camera: 'icon-[solar--camera-bold]',
  image: 'icon-[solar--gallery-bold]',
  video: 'icon-[solar--video-frame-bold]',
  microphone: 'icon-[solar--microphone-bold]',
  book: 'icon-[solar--book-bold]',
  bookmark: 'icon-[solar--bookmark-bold]',
  flag: 'icon-[solar--flag-bold]',
  gift: 'icon-[solar--gift-bold]',
  lock: 'icon-[solar--lock-bold]',
  key: 'icon-[solar--key-bold]',
  shield: 'icon-[solar--shield-bold]',
  planet: 'icon-[solar--planet-2-bold]',
}

const UNKNOWN_COLOR = '#737373'

type Look = Partial<Pick<Folder, 'iconName' | 'iconColor'>> | null | undefined

/** Values from the server are only used if they match the expected format. */
export const folderColor = (folder: Look) =>
  isFolderColor(folder?.iconColor) ? folder.iconColor : UNKNOWN_COLOR

export const folderIcon = (folder: Look) =>
  isFolderIcon(folder?.iconName) ? folder.iconName : 'icon-[solar--folder-linear]'
