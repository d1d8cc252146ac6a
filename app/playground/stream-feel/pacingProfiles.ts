/*
 * Holds the pacing profiles the playground can switch between and predicts how each behaves at a
 * given model rate. Partial options pass through `optionsInForce`, which turns them into a
 * complete set within bounds. `analyzePacing` does its arithmetic on that set, and
 * `collectPacingWarnings` turns the result into sentences. The warnings also look at the options
 * as entered, because the bounds hide the very values they report.
 */
import {
  type PacingProfile,
  TRANSCRIPT_PARSE_COALESCE_MS,
  TRANSCRIPT_SMOOTH_STREAMING,
} from '@/content/markdown/markdownProfile'

/**
 * `streamOptions` may be partial: `raw` sets three values and takes the other five from the stock
 * profile, so it still has a commit limit of 80 characters.
 */
export interface StreamProfile {
  label: string
  note: string
  streamOptions: Partial<PacingProfile>
  parseCoalesceMs: number
}

/**
 * Typed as a full profile, since it is both a choice in the list and the base that fills the gaps
 * of the others. A change here also alters `before` and `raw` wherever they leave a key out.
 */
const STOCK_OPTIONS: PacingProfile = {
  minCharsPerSecond: 40,
  maxCharsPerSecond: 1000,
  targetLatencyMs: 900,
  catchUpLatencyMs: 350,
  catchUpThreshold: 600,
  maxCommitFps: 30,
  maxCharsPerCommit: 80,
  startDelayMs: 80,
}

/**
 * `satisfies` checks each entry yet keeps the literal keys, from which `StreamProfileKey` is
 * derived. A plain type annotation would widen that key to any string.
 */
export const STREAM_FEEL_PROFILES = {
  shipped: {
    label: 'Shipped',
    note: 'The profile in transcript-markdown',
    streamOptions: TRANSCRIPT_SMOOTH_STREAMING,
    parseCoalesceMs: TRANSCRIPT_PARSE_COALESCE_MS,
  },
  before: {
    label: 'Before this pass',
    note: 'Ceiling under the model rate, 4ms coalescing',
    streamOptions: {
      minCharsPerSecond: 250,
      maxCharsPerSecond: 250,
      targetLatencyMs: 1200,
      catchUpLatencyMs: 450,
      catchUpThreshold: 1500,
      maxCommitFps: 60,
      maxCharsPerCommit: 100,
    },
    parseCoalesceMs: 4,
  },
  stock: {
    label: 'Stock',
    note: 'Untuned values, including the 80ms parse coalescing',
    streamOptions: STOCK_OPTIONS,
    parseCoalesceMs: 80,
  },
  raw: {
    label: 'No shaping',
    note: 'Deltas straight to the DOM: what the transport alone looks like',
    streamOptions: { minCharsPerSecond: 100_000, maxCharsPerSecond: 100_000, targetLatencyMs: 1 },
    parseCoalesceMs: 0,
  },
} satisfies Record<string, StreamProfile>

export type StreamProfileKey = keyof typeof STREAM_FEEL_PROFILES

/** The options that can be edited, each with the length of its slider's track. */
export const PACING_KNOBS = [
  { key: 'targetLatencyMs', track: 2000 },
  { key: 'minCharsPerSecond', track: 600 },
  { key: 'maxCharsPerSecond', track: 2000 },
  { key: 'catchUpThreshold', track: 2000 },
  { key: 'maxCharsPerCommit', track: 120 },
  { key: 'catchUpLatencyMs', track: 900 },
] as const

/**
 * A threshold of 0 stays as it is, since it only means that any backlog above zero trips it. The
 * other knobs are held to 1 or more. `maxCommitFps` and `startDelayMs` are not knobs, so no bound
 * is applied to them.
 */
const AT_LEAST_ONE = PACING_KNOBS.map(({ key }) => key).filter((key) => key !== 'catchUpThreshold')

/** What the renderer is given: gaps are filled from the stock profile, and no value can stall the reveal. */
export function optionsInForce(options: Partial<PacingProfile>): PacingProfile {
  // The spread makes a new object, so the loop below never writes into the stock profile or the
  // caller's options.
  const inForce = { ...STOCK_OPTIONS, ...options }
  for (const key of AT_LEAST_ONE) inForce[key] = Math.max(1, inForce[key])
  // Runs after the clamping, so both sides are at least 1 by now. The floor wins a conflict: a
  // floor of 300 with a ceiling of 100 gives 300 for both.
  inForce.maxCharsPerSecond = Math.max(inForce.maxCharsPerSecond, inForce.minCharsPerSecond)
  return inForce
}

/** How the reveal behaves under a steady feed of `rate` characters a second. */
export function analyzePacing(options: PacingProfile, rate: number) {
  const { minCharsPerSecond, maxCharsPerSecond, targetLatencyMs, catchUpThreshold } = optionsInForce(options)
  // Once the feed is steady, the text waiting is what arrives within one target latency, but no
  // more than the ceiling lets through: at 260 a second and 550 ms, 143 characters.
  const backlog = Math.round((Math.min(rate, maxCharsPerSecond) * targetLatencyMs) / 1000)
  // Equality counts too: a floor that merely matches the feed already leaves no reserve. It also
  // keeps the logarithm below from going under zero.
  const floorOutruns = minCharsPerSecond >= rate
  // The tail has two parts. While the backlog drains at a speed proportional to its size, the
  // speed falls from `rate` to the floor in latency × ln(rate / floor); the rest then takes one
  // more latency at the floor. With 550 ms, 260 and 120 that is about 425 + 550 = 975 ms.
  return {
    backlog,
    ceilingStarves: maxCharsPerSecond < rate,
    floorOutruns,
    tailMs: Math.round(targetLatencyMs * (floorOutruns ? 1 : 1 + Math.log(rate / minCharsPerSecond))),
    catchUpTrips: backlog > catchUpThreshold,
  }
}

export function collectPacingWarnings(options: PacingProfile, rate: number): string[] {
  const { ceilingStarves, floorOutruns, catchUpTrips } = analyzePacing(options, rate)
  // Tests the options as passed in, because after `optionsInForce` no value of these keys is below
  // 1.
  const clamped = AT_LEAST_ONE.filter((key) => options[key] < 1)
  // Conditions that don't hold leave `false` in the array, and the final filter removes them.
  // Several can hold together, and their order here is the order in which they are shown.
  return [
    ceilingStarves &&
      'maxCharsPerSecond is below the model rate — the backlog grows for as long as the answer does.',
    floorOutruns &&
      'minCharsPerSecond is at or above the model rate — the buffer drains to nothing and the transport shows through.',
    clamped.length > 0 &&
      `The renderer clamps these to 1 rather than falling back to its default, so 0 is not "off": ${clamped.join(', ')}.`,
    options.maxCharsPerSecond < options.minCharsPerSecond &&
      'maxCharsPerSecond is below minCharsPerSecond — the renderer raises the ceiling to the floor, so the value in force is the floor.',
    catchUpTrips &&
      'catchUpThreshold sits below the standing backlog — the emergency path is the normal path.',
  ].filter((warning) => warning !== false)
}
