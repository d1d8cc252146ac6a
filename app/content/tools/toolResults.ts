/*
 * Reads the unknown output of web and Brain tools into typed results. Each parser opens the
 * envelope, checks the fields it needs and returns null as soon as one is missing or malformed, so
 * callers can try one parser after another and fall back to raw data. Lists are taken whole or
 * refused whole.
 */
import { displayHost } from '../links/webAddress'
import { firstText, isRecord, numberOf } from '../parts/partFields'
import { toolOutputEnvelopeType, unwrapToolOutput } from './toolOutput'

export type BrainSaveReceipt =
  | {
      status: 'completed'
      brainId: string
      brainName: string
      saved: number
      conflicts: number
      /** Only when exactly one entry was saved. */
      entryId: string | null
    }
  | { status: 'error'; code: string }

export type BrainDeleteReceipt =
  { status: 'completed'; brainName: string; deleted: number; failed: number } | { status: 'error' }

export interface WebSearchResult {
  title: string
  url: string
  domain: string
  favicon: string | null
  image: string | null
}

export interface BrainMemory {
  entryId: string
  title: string
  snippet: string | null
  similarity: number | null
  linkCount: number | null
  relation: string | null
}

export interface BrainEvidence {
  kind: 'brain'
  mode: 'hits' | 'entries' | 'neighbors'
  brainName: string | null
  /**
   * Set only for neighbours, when the entry that was asked about is in the list; `memories` then
   * leaves it out.
   */
  root: BrainMemory | null
  memories: BrainMemory[]
}

/** The lists that a Brain's answer may hold, the first one deciding. */
const BRAIN_LISTS = [
  ['hits', 'hits'],
  ['results', 'hits'],
  ['entries', 'entries'],
  ['neighbors', 'neighbors'],
  ['nodes', 'neighbors'],
] as const

export function parseBrainSaveReceipt(output: unknown): BrainSaveReceipt | null {
  // Only a JSON envelope is opened. Any other envelope stays closed, so the checks below look at
  // the wrapper, find no receipt in it and refuse it.
  const answer = toolOutputEnvelopeType(output) === 'json' ? unwrapToolOutput(output) : output
  if (!isRecord(answer)) return null
  if (answer.status === 'error') {
    const code = firstText(answer, 'code')
    // An error without a code is not recognised as a receipt at all.
    return code ? { status: 'error', code } : null
  }
  const brainId = firstText(answer, 'brainId')
  const brainName = firstText(answer, 'brainName')
  const { status, saved, conflicts } = answer
  if (status !== 'completed' || !brainId || !brainName || !isCount(saved) || !isCount(conflicts)) return null
  // With one saved entry the receipt must be able to point to it, so a missing or ambiguous id
  // refuses the whole receipt. With 0 or with 2 and more the id is null and `results` is not read.
  const entryId = saved === 1 ? onlySavedEntry(answer.results) : null
  if (saved === 1 && !entryId) return null
  return { status, brainId, brainName, saved, conflicts, entryId }
}

export function parseBrainDeleteReceipt(output: unknown): BrainDeleteReceipt | null {
  // Unlike for saves, every known envelope type is opened here.
  const answer = unwrapToolOutput(output)
  if (!isRecord(answer)) return null
  // The code proves that this is an error receipt but is not passed on.
  if (answer.status === 'error') return firstText(answer, 'code') ? { status: 'error' } : null
  const brainName = firstText(answer, 'brainName')
  const { status, deleted, failed } = answer
  if (status !== 'completed' || !brainName || !isCount(deleted) || !isCount(failed)) return null
  return { status, brainName, deleted, failed }
}

export function parseWebSearchResults(output: unknown): WebSearchResult[] | null {
  const answer = unwrapToolOutput(output)
  // An empty list passes and gives an empty result, which is different from null.
  if (!isRecord(answer) || !Array.isArray(answer.results)) return null
  const results: WebSearchResult[] = []
  for (const entry of answer.results) {
    // One bad entry refuses the list, so a partial result is never mistaken for the full one.
    if (!isRecord(entry) || typeof entry.url !== 'string') return null
    const { url, title, favicon, image } = entry
    results.push({
      url,
      title: nonEmpty(title) ?? url,
      domain: displayHost(url),
      favicon: nonEmpty(favicon),
      image: nonEmpty(image),
    })
  }
  return results
}

export function parseBrainMemories(output: unknown, rootEntryId?: string | null): BrainEvidence | null {
  const answer = unwrapToolOutput(output)
  if (!isRecord(answer)) return null
  // The first name that holds an array decides, even if that array is empty: `{ hits: [], entries:
  // [...] }` is read as hits. The empty fallback leaves both variables undefined when no name
  // fits.
  const [field, mode] = BRAIN_LISTS.find(([name]) => Array.isArray(answer[name])) ?? []
  if (!field || !mode) return null
  const memories: BrainMemory[] = []
  for (const entry of answer[field] as unknown[]) {
    // An entry needs an id under one of the two names; without it the whole answer is refused.
    const entryId = isRecord(entry) ? firstText(entry, 'entryId', 'id') : null
    if (!isRecord(entry) || !entryId) return null
    // The id stands in for a missing title, and a `score` for a missing `similarity`. The other
    // fields may be null.
    memories.push({
      entryId,
      title: firstText(entry, 'title') ?? entryId,
      snippet: firstText(entry, 'snippet', 'excerpt', 'content'),
      similarity: numberOf(entry.similarity) ?? numberOf(entry.score) ?? null,
      linkCount: numberOf(entry.linkCount) ?? null,
      relation: firstText(entry, 'relation'),
    })
  }
  // Without a `rootEntryId` nothing matches, and the root stays null.
  const root = (mode === 'neighbors' && memories.find(({ entryId }) => entryId === rootEntryId)) || null
  return {
    kind: 'brain',
    mode,
    brainName: firstText(answer, 'brainName'),
    root,
    memories: root ? memories.filter((memory) => memory !== root) : memories,
  }
}

/** A receipt that claims one saved entry must name exactly that one. */
function onlySavedEntry(results: unknown): string | null {
  // Entries with another status, such as `similar_found`, may stand beside the saved one without
  // making it ambiguous.
  const saved = Array.isArray(results)
    ? results.filter((entry) => isRecord(entry) && entry.status === 'saved')
    : []
  return saved.length === 1 ? firstText(saved[0], 'entryId') : null
}

function isCount(value: unknown): value is number {
  // Refuses fractions such as 0.5, NaN, negative numbers and numbers held as text.
  return Number.isInteger(value) && (value as number) >= 0
}

function nonEmpty(value: unknown): string | null {
  return typeof value === 'string' && value !== '' ? value : null
}
