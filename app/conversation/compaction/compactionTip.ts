import { type Component, shallowRef } from 'vue'

export interface CompactionTipProps {
  /** The button that opens the summary. */
  anchor: HTMLElement | null
  /** The reader is among messages that were summarised, and could use an explanation. */
  isOffered: boolean
  /** Whoever reads the summary needs no tip any more. */
  isSummaryOpen: boolean
}

/** Explains summarised messages to someone who sees them for the first time. Set by the onboarding room. */
export const compactionTip = shallowRef<Component<CompactionTipProps> | null>(null)
