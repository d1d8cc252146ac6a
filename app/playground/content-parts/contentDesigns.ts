/*
 * Describes the ways to draw activity blocks that can be compared side by side: production first,
 * then six candidates, each with its component. The candidates accept the same props, so a
 * consumer can swap one for another without special cases. The components are imported statically,
 * so loading this list loads them all.
 */
import type { Component } from 'vue'
import type { CandidateProps } from './acts/act'
import VariantLedger from './candidates/VariantLedger.vue'
import VariantPanel from './candidates/VariantPanel.vue'
import VariantPills from './candidates/VariantPills.vue'
import VariantRail from './candidates/VariantRail.vue'
import VariantSources from './candidates/VariantSources.vue'
import VariantTrace from './candidates/VariantTrace.vue'

/**
 * `id` is a plain string, so the compiler does not catch a duplicate. The optional flags are left
 * out where they do not apply, and undefined then reads as false.
 */
export interface ContentDesign {
  id: string
  title: string
  tagline: string
  blurb: string
  /** Draws the activity blocks; production's rail does when there is none. */
  component?: Component<CandidateProps>
  /**
   * Separate from `recommended`: the rail is marked as shipped while the trace is marked as
   * recommended.
   */
  shipped?: boolean
  recommended?: boolean
  /** It shows the pictures of search results itself. */
  ownsImages?: boolean
}

/**
 * Has no component on purpose, so a consumer has to handle that case before rendering.
 */
export const BASELINE_DESIGN: ContentDesign = {
  id: 'baseline',
  title: '0 · Production',
  tagline: 'What ships today — candidate A',
  blurb:
    'The real body, which has drawn the rail since candidate A shipped on 2026-08-12. On top of the candidate it translates its tallies, links a save into the Brain and counts its links, and keeps opened rows open when the transcript recycles them. Before, it showed a bordered card per call, a bare line per reasoning block and a tinted chip for a save.',
}

/**
 * The blurbs refer to one another by letter: the trace names A, B and D, meaning rail, panel and
 * ledger. Changing a letter means changing those texts as well. The ledger's sample line repeats
 * the wording that `ledgerSummary` builds, and does not follow if the nouns there change.
 */
export const CANDIDATE_DESIGNS: readonly ContentDesign[] = [
  {
    id: 'trace',
    title: 'R · Trace',
    tagline: 'Recommended — chrome that scales with the work',
    blurb:
      'The synthesis: the rail’s rows without boxes and with a wrapping query (A), source chips under the row that read them (B), and a fold that exists only from three acts on (D). One search stays one quiet line; six acts fold to a summary that opens into the whole trace. A completed save keeps its receipt chip, because an outcome is not a step.',
    component: VariantTrace,
    recommended: true,
  },
  {
    id: 'rail',
    title: 'A · Rail — SHIPPED',
    tagline: 'One weight for every act',
    blurb:
      'No boxes. Every act is a row on one rail, in the order it happened; reasoning and tools speak one language, and the query wraps. Only the chevron and the hover tint say that a row expands. It became the production rail on 2026-08-12.',
    component: VariantRail,
    shipped: true,
  },
  {
    id: 'panel',
    title: 'B · Panel',
    tagline: 'Sources visible without a click',
    blurb:
      'One bordered panel per run and one row per act. Each settled row carries a strip of what it read: domains from the web, titles from the Brain. The tallest candidate.',
    component: VariantPanel,
  },
  {
    id: 'pills',
    title: 'C · Work bar',
    tagline: 'Constant height, however agentic',
    blurb:
      'The run is one wrapped row of pills, with a single detail panel for the selected one. Its height stays constant, at the price of the order in time and a query that is cut short.',
    component: VariantPills,
  },
  {
    id: 'ledger',
    title: 'D · Ledger',
    tagline: 'The work as one folded process',
    blurb:
      'The Council panel’s argument applied to ordinary turns: one block, open while the work happens and folded to a line such as “Worked for 14s · 1 web search · 2 Brain reads” afterwards. Too much for a single search.',
    component: VariantLedger,
  },
  {
    id: 'sources',
    title: 'E · Sources',
    tagline: 'The evidence is the block',
    blurb:
      'A successful read has no card and no chevron, only a caption and its sources laid out to be looked at: pages with their pictures, memories with the excerpt that matched. The image strip at the foot goes; whatever has no shape falls back to a quiet fold.',
    component: VariantSources,
    ownsImages: true,
  },
]

/**
 * Spreading copies the references, so the entries are the same objects as in the two constants
 * above, with the baseline at index 0.
 */
export const CONTENT_DESIGNS = [BASELINE_DESIGN, ...CANDIDATE_DESIGNS]
