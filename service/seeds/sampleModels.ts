/*
 * Expands a compact table of samples into full model entries when the module loads. The position
 * of a row gives its id and creation date, and its short fields become settings that are stored as
 * options with JSON text as their values. Tags, attachment limits and effort levels come from
 * shared tables, so the rows hold just keys or indexes into them. At the end one malformed option
 * is added to the last entry.
 */
import type { AttachmentConstraints, ModelEntry, ModelTag } from '../../api/records'

/**
 * One fixed time for all options and for the first entry. Later entries count back from it, so the
 * catalogue is the same on each start.
 */
const ADDED = '2026-01-12T09:00:00.000Z'
/**
 * In bytes, so 10 * MB is 10,485,760.
 */
const MB = 1024 * 1024

/**
 * TagName is derived from these keys, so a new tag needs a colour here before a sample can use it.
 */
const TAG_COLORS = {
  Fast: '#0ea5e9',
  Vision: '#8b5cf6',
  Search: '#10b981',
  Reasoning: '#f59e0b',
  'Effort Control': '#6366f1',
  Experimental: '#ec4899',
  New: '#f43f5e',
  Premium: '#eab308',
  Attachments: '#14b8a6',
  'Image Generation': '#d946ef',
}
type TagName = keyof typeof TAG_COLORS

/**
 * The satisfies check compares each entry with AttachmentConstraints but keeps the literal keys,
 * which type the files field of Sample. Models with the same key share one object, so changing its
 * limits at run time would change them for all of those models.
 */
const FILES = {
  documents: {
    allowedMimeTypes: ['application/pdf'],
    maxFiles: 1,
    maxFileSizeBytes: 10 * MB,
    requireSameMimeType: false,
  },
  images: {
    allowedMimeTypes: ['image/*'],
    maxFiles: 4,
    maxFileSizeBytes: 8 * MB,
    requireSameMimeType: false,
  },
  alike: {
    allowedMimeTypes: ['image/png', 'image/jpeg', 'application/pdf'],
    maxFiles: 2,
    maxFileSizeBytes: 5 * MB,
    requireSameMimeType: true,
  },
  all: {
    allowedMimeTypes: ['application/pdf', 'image/*', 'text/*'],
    maxFiles: 5,
    maxFileSizeBytes: 20 * MB,
    requireSameMimeType: false,
  },
} satisfies Record<string, AttachmentConstraints>

/**
 * Order matters: samples point into this list by index, so inserting or moving a level can shift
 * the efforts of models that use it.
 */
const LADDER = ['minimal', 'low', 'medium', 'high', 'xhigh', 'max']

/**
 * A tuple keeps the rows short. The labels document the order, but the compiler can't tell one
 * number from another, so two swapped figures go unnoticed. The units are attached in metricsOf.
 */
type Metrics = [
  intelligence: number,
  coding: number,
  omniscience: number,
  speed: number,
  latency: number,
  price: number,
]

/**
 * What an omitted field turns into differs: no option for effort, cutoff or metrics, 'active' for
 * status, null for files and outage, and undefined for company and tags.
 */
interface Sample {
  name: string
  displayName: string
  company?: string
  description: string
  tags?: TagName[]
  files?: keyof typeof FILES
  /** Mode, from and to on the ladder of efforts, default. */
  effort?: [mode: string, from: number, to: number, chosen?: string]
  status?: string
  cutoff?: string
  /**
   * Six figures or none at all; math and elo stand apart because just some models have them.
   */
  metrics?: Metrics
  /** Percent of problems solved. */
  math?: number
  /**
   * Like math, it reaches the options just when metrics is set too, since metricsOf runs only
   * then.
   */
  elo?: number
  /**
   * The reason as text. An empty string would count as no outage.
   */
  outage?: string
}

/**
 * Positions count. A row inserted in the middle renumbers the ids of the rows after it and moves
 * their creation dates back, and whichever row is last receives the broken option.
 */
const SAMPLES: Sample[] = [
  {
    name: 'alder-4',
    displayName: 'Alder 4',
    company: 'Halden Labs',
    description: 'careful with long texts and tools',
    tags: ['Reasoning', 'Effort Control', 'Attachments'],
    files: 'all',
    effort: ['enabled', 1, 5, 'medium'],
    cutoff: '2025-08-01',
    metrics: [68, 76, 27, 74, 1.1, 9],
    math: 88.5,
    elo: 1387,
  },
  {
    name: 'alder-4-mini',
    displayName: 'Alder 4 Mini',
    company: 'Halden Labs',
    description: 'quick and inexpensive for everyday questions',
    tags: ['Fast'],
    files: 'images',
    effort: ['disabled', 1, 3],
    cutoff: '2025-08-01',
    metrics: [51, 49, 8, 168, 0.4, 0.9],
  },
  {
    name: 'alder-3',
    displayName: 'Alder 3',
    company: 'Halden Labs',
    description: 'the generation before, kept for old projects',
    files: 'images',
    status: 'legacy',
    cutoff: '2024-04-01',
    metrics: [44, 46, 4, 61, 1.4, 6],
  },
  {
    name: 'birch-2.5',
    displayName: 'Birch 2.5',
    company: 'Ostrava AI',
    description: 'an all-rounder that writes well in many languages',
    tags: ['Reasoning', 'Vision', 'Attachments'],
    files: 'all',
    effort: ['adaptive', 0, 4],
    cutoff: '2025-09-15',
    metrics: [70, 69, 34, 92, 0.9, 5.5],
    elo: 1402,
  },
  {
    name: 'birch-2.5-flash',
    displayName: 'Birch 2.5 Flash',
    company: 'Ostrava AI',
    description: 'answers almost at once',
    tags: ['Fast', 'Vision'],
    files: 'images',
    cutoff: '2025-09-15',
    metrics: [48, 45, 3, 231, 0.3, 0.35],
  },
  {
    name: 'birch-studio',
    displayName: 'Birch Studio',
    company: 'Ostrava AI',
    description: 'draws pictures from a description',
    tags: ['Image Generation', 'New'],
    files: 'images',
    cutoff: '2025-06-01',
  },
  {
    name: 'cedar-pro',
    displayName: 'Cedar Pro',
    company: 'Lumen Works',
    description: 'reads whole books and long tables',
    tags: ['Reasoning', 'Attachments', 'Premium'],
    files: 'all',
    effort: ['enabled', 0, 3, 'high'],
    cutoff: '2025-07-01',
    metrics: [69, 66, 36, 110, 1.8, 12],
    math: 86,
  },
  {
    name: 'cedar-lite',
    displayName: 'Cedar Lite',
    company: 'Lumen Works',
    description: 'light work at a low price',
    tags: ['Fast'],
    files: 'documents',
    cutoff: '2025-07-01',
    metrics: [42, 38, 2, 264, 0.3, 0.15],
  },
  {
    name: 'cedar-next',
    displayName: 'Cedar Next',
    company: 'Lumen Works',
    description: 'a first look at the coming generation',
    tags: ['Experimental', 'New'],
    files: 'all',
    effort: ['enabled', 3, 3, 'high'],
    status: 'preview',
    cutoff: '2025-11-01',
    metrics: [73, 72, -12, 58, 2.4, 15],
  },
  {
    name: 'dogwood-70b',
    displayName: 'Dogwood 70B',
    company: 'Brio',
    description: 'open weights, good at summaries',
    cutoff: '2024-12-01',
    metrics: [43, 40, 5, 120, 0.6, 0.6],
  },
  {
    name: 'dogwood-8b',
    displayName: 'Dogwood 8B',
    company: 'Brio',
    description: 'small open weights for simple tasks',
    tags: ['Fast'],
    status: 'deprecated',
    cutoff: '2023-12-01',
    metrics: [22, 18, 1, 310, 0.2, 0.05],
  },
  {
    name: 'elm/reasoner',
    displayName: 'Elm Reasoner',
    company: 'Fathom',
    description: 'mathematics and logic, step by step',
    tags: ['Reasoning', 'Effort Control'],
    effort: ['enabled', 1, 3, 'medium'],
    cutoff: '2025-05-01',
    metrics: [64, 63, 19, 38, 3.2, 2.2],
    math: 94.2,
  },
  {
    name: 'elm-chat',
    displayName: 'Elm Chat',
    company: 'Fathom',
    description: 'friendly conversation and plain code',
    cutoff: '2025-05-01',
    metrics: [50, 53, 9, 66, 1, 0.7],
  },
  {
    name: 'fir-max',
    displayName: 'Fir Max',
    company: 'Tessera',
    description: 'strong in Asian languages and in tables',
    tags: ['Reasoning', 'Attachments'],
    files: 'alike',
    effort: ['adaptive', 1, 5, 'high'],
    cutoff: '2025-04-01',
    metrics: [62, 60, 17, 71, 1.3, 3.2],
    math: 79.4,
  },
  {
    name: 'fir-coder',
    displayName: 'Fir Coder',
    company: 'Tessera',
    description: 'writes, explains and repairs code',
    tags: ['Fast'],
    files: 'documents',
    cutoff: '2025-04-01',
    metrics: [55, 67, 6, 98, 0.7, 1.1],
  },
  {
    name: 'ginkgo-3',
    displayName: 'Ginkgo 3',
    company: 'Norvik',
    description: 'direct answers with a dry sense of humour',
    tags: ['Search', 'Vision'],
    files: 'images',
    effort: ['enabled', 1, 3, 'low'],
    cutoff: '2025-10-01',
    metrics: [65, 61, 14, 84, 1, 6],
  },
  {
    name: 'ginkgo-3-heavy',
    displayName: 'Ginkgo 3 Heavy',
    company: 'Norvik',
    description: 'takes its time over hard problems',
    tags: ['Reasoning', 'Premium'],
    files: 'images',
    effort: ['enabled', 3, 5, 'xhigh'],
    cutoff: '2025-10-01',
    metrics: [72, 70, 24, 22, 6.5, 30],
    math: 92.7,
    outage: 'More requests than this sample can play at the moment',
  },
  {
    name: 'hazel-sonar',
    displayName: 'Hazel Sonar',
    company: 'Quillon',
    description: 'looks things up first and shows where it read them',
    tags: ['Search', 'Fast'],
    cutoff: '2025-03-01',
    metrics: [47, 36, 48, 140, 1.9, 1],
  },
  {
    name: 'hazel-deep',
    displayName: 'Hazel Deep',
    company: 'Quillon',
    description: 'longer reports from many sources',
    tags: ['Search', 'Reasoning'],
    files: 'documents',
    status: 'beta',
    cutoff: '2025-03-01',
    metrics: [58, 44, 33, 45, 5.1, 8],
  },
  {
    name: 'ivy-k2',
    displayName: 'Ivy K2',
    company: 'Cairn',
    description: 'patient with long tasks and many tools',
    tags: ['Reasoning', 'Attachments'],
    files: 'all',
    cutoff: '2025-06-15',
    metrics: [63, 65, 21, 56, 1.2, 1.8],
  },
  {
    name: 'ivy-k1',
    displayName: 'Ivy K1',
    company: 'Cairn',
    description: 'leaves the catalogue at the end of the season',
    status: 'retiring',
    cutoff: '2024-09-01',
    metrics: [39, 37, 3, 49, 1.6, 1.2],
  },
  {
    name: 'juniper-omni',
    displayName: 'Juniper Omni',
    company: 'Mistwood Labs',
    description: 'pictures, documents and text in one conversation',
    tags: ['Vision', 'Attachments', 'New'],
    files: 'alike',
    effort: ['adaptive', 0, 2, 'low'],
    cutoff: '2025-08-20',
    metrics: [57, 52, 12, 105, 0.8, 2.5],
    elo: 1318,
  },
  {
    name: 'juniper-edge',
    displayName: 'Juniper Edge',
    company: 'Mistwood Labs',
    description: 'tiny, and honest about what it does not know',
    tags: ['Fast', 'Experimental'],
    metrics: [-4, 9, 16, 420, 0.1, 0.02],
  },
  {
    name: 'kapok-community',
    displayName: 'Kapok Community',
    description: 'made by volunteers, different every week',
    tags: ['Experimental'],
    status: 'beta',
  },
]

/** Invented models: their names, abilities and figures are samples. */
export const catalogue: ModelEntry[] = SAMPLES.map((sample, index) => {
  // Counts from 1 and pads to two digits, so the first row becomes sample-model-01.
  const id = `sample-model-${String(index + 1).padStart(2, '0')}`
  // The order in which keys are added here becomes the order of the options.
  const settings: Record<string, unknown> = {}
  if (sample.effort) {
    const [mode, from, to, chosen] = sample.effort
    // Both ends of the range are included, while slice leaves out its end, hence the + 1. Alder 4
    // has 1 and 5, so slice(1, 6) gives low, medium, high, xhigh and max. A default that was left
    // out is undefined, and JSON.stringify then drops the key.
    settings['reasoning.config'] = { version: 1, mode, efforts: LADDER.slice(from, to + 1), default: chosen }
  }
  if (sample.cutoff) settings['knowledge.cutoff'] = { version: 1, date: sample.cutoff }
  // Written for every model, so even a sample with no other settings has one option.
  settings['lifecycle.config'] = { version: 1, status: sample.status ?? 'active' }
  if (sample.metrics) {
    settings['evaluation.artificial-analysis'] = {
      version: 1,
      metrics: metricsOf(sample.metrics, sample),
    }
  }
  // An option id joins the model id and the setting name, as in sample-model-01:reasoning.config,
  // which keeps it unique across models. Each row is dated nine days before the one above it: the
  // third, at index 2, falls 18 days before ADDED, on 2025-12-25.
  return {
    id,
    name: sample.name,
    displayName: sample.displayName,
    description: `Sample model: ${sample.description}.`,
    company: sample.company,
    provider: 'Local samples',
    tags: sample.tags?.map(toTag),
    options: Object.entries(settings).map(([name, value]) => ({
      id: `${id}:${name}`,
      name,
      value: JSON.stringify(value),
      createdAt: ADDED,
      updatedAt: ADDED,
    })),
    outage: sample.outage ? { reason: sample.outage } : null,
    attachmentConstraints: sample.files ? FILES[sample.files] : null,
    createdAt: new Date(Date.parse(ADDED) - index * 9 * 24 * 3_600_000).toISOString(),
  }
})
// An invalid option, as in real catalogues. Clients must ignore it.
catalogue.at(-1)!.options!.push({
  id: 'broken',
  name: 'reasoning.config',
  value: '{"mode":',
  createdAt: ADDED,
  updatedAt: ADDED,
})

/**
 * The catalogue is built while the module loads, before execution gets here. That works because
 * function declarations are hoisted; a const arrow function in this place would throw. The same
 * holds for toTag.
 */
function metricsOf(
  [intelligence, coding, omniscience, speed, latency, price]: Metrics,
  { math, elo }: Sample,
) {
  // The filter drops math and elo where a sample has none: Birch 2.5 has an elo but no math, so it
  // keeps seven of the eight rows. It compares with undefined instead of testing for truth, so
  // zero would stay, as do negative scores such as the -12 of Cedar Next. For latency and price,
  // lower is better.
  return [
    { key: 'intelligence-index', value: intelligence, unit: 'points', higherIsBetter: true },
    { key: 'coding-index', value: coding, unit: 'points', higherIsBetter: true },
    { key: 'omniscience-index', value: omniscience, unit: 'points', higherIsBetter: true },
    { key: 'math-index', value: math, unit: '%', higherIsBetter: true },
    { key: 'output-speed', value: speed, unit: 'tokens-per-second', higherIsBetter: true },
    { key: 'latency', value: latency, unit: 'seconds', higherIsBetter: false },
    { key: 'price', value: price, unit: 'usd', higherIsBetter: false },
    { key: 'arena-score', value: elo, unit: 'elo', higherIsBetter: true },
  ].filter(({ value }) => value !== undefined)
}

/**
 * The id is the name in lower case with hyphens for spaces, so 'Image Generation' becomes
 * image-generation.
 */
function toTag(name: TagName): ModelTag {
  return {
    id: name.toLowerCase().replaceAll(' ', '-'),
    name,
    colorCode: TAG_COLORS[name],
  }
}
