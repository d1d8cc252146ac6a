/*
 * Describes the seven designs of the research setup panel, each pairing a component with the texts
 * that present and compare it. It is plain data without logic, and the array order is the order in
 * which a reader of the list meets the designs. The components are imported statically, so loading
 * this list loads all seven. The texts refer to one another and to shared fault numbers, so a
 * change to one design can make another's wording stale.
 */
import type { Component } from 'vue'
import VariantAssign from './candidates/VariantAssign.vue'
import VariantColumns from './candidates/VariantColumns.vue'
import VariantPrevious from './candidates/VariantPrevious.vue'
import VariantProfiles from './candidates/VariantProfiles.vue'
import VariantRunCard from './candidates/VariantRunCard.vue'
import VariantSentence from './candidates/VariantSentence.vue'
import VariantStages from './candidates/VariantStages.vue'

/**
 * One design with its presentation. Except for shipped, every field is required, so the type
 * checker reports a candidate that lacks a text.
 */
export interface SetupCandidate {
  /**
   * Tells the candidates apart, so it has to stay unique within the list.
   */
  id: string
  label: string
  /**
   * An icon utility class. Tailwind finds class names by scanning the source as text, so write the
   * name out whole instead of assembling it from parts.
   */
  icon: string
  /**
   * The component object itself, not a name to look up. Vue warns when a component is made deeply
   * reactive, so keep it raw if the list ever goes into reactive state.
   */
  component: Component
  /**
   * Says how the design works, in more detail than the comparison.
   */
  blurb: string
  /**
   * Uses the numbering shared by all entries: 1 is the unannounced switch from one role to the
   * other, 2 the single list that gets re-pointed, 3 the run's shape sitting in a footer.
   */
  fixes: string
  /** How the models get chosen, where the shape lives, and what the design costs. */
  comparison: [string, string, string]
  /**
   * Either true or absent, never false. Only the sentence design carries it.
   */
  shipped?: true
}

/**
 * The first entry is the baseline, and its text counts "the other six"; adding or removing a
 * design means rewording it. The profiles entry likewise names four profiles, the number that
 * buildRunProfiles returns.
 */
export const RESEARCH_SETUP_CANDIDATES: SetupCandidate[] = [
  {
    id: 'previous',
    label: 'Previous',
    icon: 'icon-[solar--history-linear]',
    component: VariantPrevious,
    blurb:
      'Live until 2026-08-13: two role cards over one shared list, with a hint, a search row, company groups, and depth × breadth as footer steppers. Choosing the research model flipped the list to synthesis with no visible hand-off.',
    fixes: 'The control. Fixes nothing — it is what the other six were measured against.',
    comparison: [
      'One list, role tabs, silent auto-advance',
      'Footer steppers, no context',
      'The fault under review',
    ],
  },
  {
    id: 'stages',
    label: 'Stages',
    icon: 'icon-[solar--routing-2-linear]',
    component: VariantStages,
    blurb:
      'The panel becomes the run it configures: a spine of three stops, where only the open one holds a list. A pick collapses its stop into a summary and slides the next one open, so the hand-off is the animation.',
    fixes: 'Fault 1, hard. The mode change becomes the most visible event in the panel.',
    comparison: [
      'One list at a time, inside the stage it answers',
      'Stage three of three',
      'Slowest path to change one model',
    ],
  },
  {
    id: 'columns',
    label: 'Columns',
    icon: 'icon-[solar--posts-carousel-horizontal-linear]',
    component: VariantColumns,
    blurb:
      'Removes the mode instead of fixing it: one list for each role, with its pick at the top of its column. One search filters both, “match the loop” copies one side to the other, and the shape sits in a strip above.',
    fixes: 'Faults 1 and 2 by construction — there is no shared list left to re-point.',
    comparison: [
      'Two lists, one per role, no mode at all',
      'Strip above both columns',
      'Twice the scrolling; stacks on a phone',
    ],
  },
  {
    id: 'assign',
    label: 'Assign',
    icon: 'icon-[solar--check-square-linear]',
    component: VariantAssign,
    blurb:
      'One list without tabs or modes: every row carries a loop chip and a report chip that assign on the spot. A pipeline bar holds both picks. Enter assigns the loop, Shift+Enter the report.',
    fixes:
      'Faults 1 and 2, at the price of a busier row. The fastest design for someone who already knows the catalog.',
    comparison: [
      'Chips on every row assign either job',
      'Compact footer, still small',
      'Busiest row; chips hide until hover',
    ],
  },
  {
    id: 'profiles',
    label: 'Profiles',
    icon: 'icon-[solar--bolt-circle-linear]',
    component: VariantProfiles,
    blurb:
      'Asks a question that the reader can answer. Four run profiles (quick scan, balanced, deep dive, exhaustive) each set both models and the shape at once; choosing model by model is folded behind a drill-down.',
    fixes:
      'The fault underneath all three: nobody knows which model should plan queries versus write a report.',
    comparison: [
      'Profiles set both; drill-down for either',
      'Implied by the profile, adjustable',
      'Hides the models behind one more tap',
    ],
  },
  {
    id: 'runcard',
    label: 'Run card',
    icon: 'icon-[solar--widget-4-linear]',
    component: VariantRunCard,
    blurb:
      'The catalogue beside a permanent “this run” card with the loop slot, the report slot and the effort dials. The active slot wears a ring, the list never changes meaning, and every pick has a visible destination.',
    fixes: 'All three at once, and it is the only one where the shape lives with the models it belongs to.',
    comparison: [
      'Two visible slots; the list fills the ringed one',
      'In the run card, with the models',
      'Needs 48rem; widest panel here',
    ],
  },
  {
    id: 'sentence',
    label: 'Sentence',
    icon: 'icon-[solar--text-field-focus-linear]',
    component: VariantSentence,
    blurb:
      'The setup reads as one line: search with X, N queries across M rounds, then write with Y. Every underlined token opens its own options underneath, and the one being edited is lit.',
    fixes: 'Faults 1 and 3. The shape stops being a footer and becomes a clause you read out loud.',
    comparison: [
      'Tokens in a sentence open their own editor',
      'The middle clause of the sentence',
      'Slower to re-scan once memorised',
    ],
    shipped: true,
  },
]
