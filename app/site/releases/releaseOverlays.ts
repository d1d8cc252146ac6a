import { localizedContent } from '../localizedContent'
import type { ReleaseNoteOverlay } from './releaseNotes'

const files = import.meta.glob<ReleaseNoteOverlay>('./overlays/*.json', { import: 'default' })

export const releaseOverlays = localizedContent<ReleaseNoteOverlay>(
  async (locale) => (await files[`./overlays/${locale}.json`]?.()) ?? {},
)
