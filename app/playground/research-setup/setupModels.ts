/*
 * Defines the two model roles and the two counts of a research run, with the words, icons and
 * accents that present them. The unions type the data, while the constant arrays allow loops over
 * the same names at run time. The two forms are written separately, so a new role or count has to
 * be added to both and to its table.
 */
import type { LabModel } from '@/laboratory/page/useLabModels'

export type SetupRole = 'research' | 'synthesis'
export type SetupCount = 'depth' | 'breadth'

export interface SetupModelEntry extends LabModel {
  /** Orders the models from light to heavy. */
  weight: number
  blurb?: string
  /** The roles that it is recommended for. */
  suits?: readonly SetupRole[]
}

export const ROLES = ['research', 'synthesis'] as const

/**
 * The constant assertion keeps each "other" a literal role, so it can index this table again to
 * reach the opposite role.
 */
export const SETUP_ROLES = {
  research: {
    label: 'Research model',
    short: 'Search loop',
    icon: 'icon-[solar--magnifier-zoom-in-linear]',
    hint: 'Plans and runs the iterative search queries.',
    badge: 'good loop',
    busy: 'Driving the search loop',
    accent: 'lab-sky',
    other: 'synthesis',
  },
  synthesis: {
    label: 'Synthesis model',
    short: 'Report',
    icon: 'icon-[solar--pen-new-square-linear]',
    hint: 'Writes every finding up into the final report.',
    badge: 'good writer',
    busy: 'Writing the report',
    accent: 'lab-violet',
    other: 'research',
  },
} as const

export const COUNTS = ['depth', 'breadth'] as const

export const SETUP_COUNTS = {
  depth: { short: 'Rounds', one: 'round', many: 'rounds', spoken: 'rounds' },
  breadth: { short: 'Queries', one: 'query', many: 'queries', spoken: 'queries per round' },
}

/**
 * Only exactly 1 is singular: breadth gives "query" for 1, but "queries" for 0 and 3.
 */
export const countUnit = (count: SetupCount, value: number) =>
  SETUP_COUNTS[count][value === 1 ? 'one' : 'many']
