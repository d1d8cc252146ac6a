import { type Component, shallowRef } from 'vue'

export interface CompactionTipProps {
  /** The button that opens the summary. */
  anchor: HTMLElement | null
  /** True while summarised messages are in view. */
  isOffered: boolean
  /** True while the summary is open, which makes the tip unnecessary. */
  isSummaryOpen: boolean
}

/** A tip that explains compaction. Set by the onboarding room. */
export const compactionTip = shallowRef<Component<CompactionTipProps> | null>(null)
