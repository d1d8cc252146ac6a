/*
 * Offers a list of icons and holds the chosen one in module state, so that importers share a
 * single choice. Stepping finds the current entry by identity in the list and moves to its
 * neighbour, wrapping at both ends.
 */
import { shallowRef } from 'vue'

/**
 * The initial choice is looked up by the label 'History' behind a non-null assertion. Renaming
 * that label would compile and leave the choice undefined.
 */
export const COMPACTION_ICON_CANDIDATES = [
  {
    label: 'Archive',
    class: 'icon-[solar--archive-minimalistic-linear]',
    blurb: 'The incumbent: filed away in a drawer.',
  },
  { label: 'Zip file', class: 'icon-[solar--zip-file-linear]', blurb: 'Literal compression, nothing lost.' },
  {
    label: 'Inbox archive',
    class: 'icon-[solar--inbox-archive-linear]',
    blurb: 'Messages filed into a tray.',
  },
  { label: 'Minimize', class: 'icon-[solar--minimize-square-linear]', blurb: 'Arrows collapsing inward.' },
  {
    label: 'Layers',
    class: 'icon-[solar--layers-minimalistic-linear]',
    blurb: 'Many turns flattened into one sheet.',
  },
  { label: 'History', class: 'icon-[solar--history-linear]', blurb: 'A clock running backwards.' },
  {
    label: 'Notes',
    class: 'icon-[solar--notes-minimalistic-linear]',
    blurb: 'The summary as a note taken for the reader.',
  },
  {
    label: 'Document',
    class: 'icon-[solar--document-text-linear]',
    blurb: 'The summary as a document to open.',
  },
  { label: 'Diskette', class: 'icon-[solar--diskette-linear]', blurb: 'Committed to memory.' },
  { label: 'Sparkles', class: 'icon-[solar--stars-minimalistic-linear]', blurb: 'The AI wrote the summary.' },
  { label: 'Broom', class: 'icon-[solar--broom-linear]', blurb: 'Tidied up, perhaps too playful.' },
]

/** Shared by every mark on the page, and kept when the page is left. */
export const compactionIconChoice = shallowRef(
  COMPACTION_ICON_CANDIDATES.find(({ label }) => label === 'History')!,
)

export function cycleCompactionIcon(step: 1 | -1) {
  // This works because the choice is a shallowRef: a deep ref would return a reactive proxy, which
  // indexOf does not find in the plain array.
  const index = COMPACTION_ICON_CANDIDATES.indexOf(compactionIconChoice.value)
  // With eleven icons, stepping on from index 10 gives 11 % 11 = 0. Stepping back from 0 gives -1,
  // which `at` reads as the last entry.
  compactionIconChoice.value = COMPACTION_ICON_CANDIDATES.at(
    (index + step) % COMPACTION_ICON_CANDIDATES.length,
  )!
}
