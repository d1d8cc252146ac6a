/*
 * Turns a model list and the count limits into four presets, each with a model for both roles and
 * a run shape. The models are ranked by weight once for each role, and the presets pick from the
 * light, middle or heavy place. An empty list leaves the picks undefined.
 */
import type { SetupCount, SetupModelEntry, SetupRole } from './setupModels'

export interface SetupRunProfile
  extends Record<SetupRole, SetupModelEntry | undefined>,
    Record<SetupCount, number> {
  label: string
  intent: string
  icon: string
}

export function buildRunProfiles(
  models: readonly SetupModelEntry[],
  limits: Record<SetupCount, number>,
): SetupRunProfile[] {
  const loop = rankFor('research', models)
  const writer = rankFor('synthesis', models)
  // With a depth limit of 2, upTo(3, 4) gives depth 2.
  const upTo = (depth: number, breadth: number) => ({
    depth: Math.min(depth, limits.depth),
    breadth: Math.min(breadth, limits.breadth),
  })
  return [
    {
      label: 'Quick scan',
      intent: 'One round for the lay of the land.',
      icon: 'icon-[solar--bolt-linear]',
      research: loop.lightest,
      synthesis: writer.middle,
      depth: 1,
      breadth: 3,
    },
    {
      label: 'Balanced',
      intent: 'The everyday run — fast loop, careful writer.',
      icon: 'icon-[solar--scale-linear]',
      research: loop.middle,
      synthesis: writer.heaviest,
      ...upTo(2, 3),
    },
    {
      label: 'Deep dive',
      intent: 'Follows threads. Reasoning model on the loop.',
      icon: 'icon-[solar--layers-minimalistic-linear]',
      research: loop.heaviest,
      synthesis: writer.heaviest,
      ...upTo(3, 4),
    },
    {
      label: 'Exhaustive',
      intent: 'Every round and query that the account allows.',
      icon: 'icon-[solar--infinity-linear]',
      research: loop.heaviest,
      synthesis: writer.heaviest,
      ...limits,
    },
  ]
}

function rankFor(role: SetupRole, models: readonly SetupModelEntry[]) {
  // A model without suits counts as fit for either role.
  const suited = models.filter(({ suits }) => suits?.includes(role) ?? true)
  // If nothing suits the role, all models compete. toSorted copies, so the caller's list keeps its
  // order.
  const ranked = (suited.length ? suited : models).toSorted((a, b) => a.weight - b.weight)
  // Of weights 10, 45, 90, 90, the middle is index 2, a 90. The heaviest is the first 90, so a tie
  // goes to the model listed earlier.
  return {
    lightest: ranked[0],
    middle: ranked[Math.floor(ranked.length / 2)],
    heaviest: ranked.find(({ weight }) => weight === ranked.at(-1)?.weight),
  }
}
