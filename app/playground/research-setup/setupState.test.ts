/*
 * Checks the setup state by running short lists of steps on a new bench and comparing one summary
 * line: both picks, depth×breadth and minutes. The steps switch the source, deliver a
 * configuration, pick models or set counts. Nothing is awaited between them, which works because
 * the state refills its picks synchronously.
 */
import type { ResearchConfig } from '@api/records'
import { expect, test } from 'vitest'
import { reactive, ref } from 'vue'
import { createSetupState, type SetupSource } from './setupState'

function createBench() {
  const config = ref<Partial<ResearchConfig>>()
  const state = createSetupState({
    source: ref<SetupSource>('sandbox'),
    config,
    // Live models get no suits here, so a missing pick falls back to the first model in the list.
    describeModel: (name) => ({ name, label: name, entry: undefined, weight: 0 }),
  })
  // The reactive wrapper unwraps refs, so assigning bench.depth runs the clamping setter and
  // assigning bench.source switches the list.
  return reactive({ ...state, config })
}

type Bench = ReturnType<typeof createBench>
type Step = (bench: Bench) => unknown

const set =
  (values: Partial<Bench>): Step =>
  (bench) =>
    Object.assign(bench, values)
const pickLoop =
  (name: string): Step =>
  (bench) =>
    bench.select('research', name)
const reset: Step = (bench) => bench.reset()
const live = set({ source: 'live' })
const sandbox = set({ source: 'sandbox' })
/**
 * Holds gpt-5, which the sandbox also has, and cedar, which it lacks. The default depth of 1
 * differs from the 2 that a reset restores.
 */
const arrives = set({
  config: { availableModels: [{ modelName: 'cedar' }, { modelName: 'gpt-5' }], maxDepth: 2, defaultDepth: 1 },
})

// Minutes are rounded: 2×3 gives 4.5 and reads 5, while 3×3 gives 6.75 and reads 7.
test.each<[string, Step[], string]>([
  ['starts with the first suited models', [], 'gpt-5-mini gpt-5 2×3 5min'],
  ['clamps to both ends', [set({ depth: 9, breadth: -1 })], 'gpt-5-mini gpt-5 4×1 3min'],
  [
    'rounds, and reads nonsense as 1',
    [set({ depth: 2.5, breadth: Number.NaN })],
    'gpt-5-mini gpt-5 3×1 2min',
  ],
  ['ignores an unknown model', [pickLoop('cedar')], 'gpt-5-mini gpt-5 2×3 5min'],
  ['has no picks while the configuration is missing', [live], '- - 2×3 5min'],
  ['keeps the picks over an empty list', [pickLoop('o3'), live, sandbox], 'o3 gpt-5 2×3 5min'],
  ['keeps only the pick that both lists hold', [live, arrives], 'cedar gpt-5 2×3 5min'],
  ['narrows to a lower limit', [set({ depth: 3 }), live, arrives], 'cedar gpt-5 2×3 5min'],
  ['widens again afterwards', [set({ depth: 3 }), live, arrives, sandbox], 'gpt-5-mini gpt-5 3×3 7min'],
  ['stores the clamped value', [live, arrives, set({ depth: 4 }), sandbox], 'gpt-5-mini gpt-5 2×3 5min'],
  ['resets to the current source', [live, arrives, set({ breadth: 5 }), reset], 'cedar cedar 2×3 5min'],
])('%s', (_, steps, expected) => {
  const bench = createBench()
  for (const step of steps) step(bench)
  const { research, synthesis, depth, breadth, minutes } = bench
  expect(`${research?.name ?? '-'} ${synthesis?.name ?? '-'} ${depth}×${breadth} ${minutes}min`).toBe(
    expected,
  )
})
