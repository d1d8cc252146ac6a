import { foldSearchText } from './foldSearchText'
import { searchPattern } from './searchPattern'

export interface ExcerptSegment {
  text: string
  match: boolean
}

export interface SearchExcerpt {
  segments: ExcerptSegment[]
  leadingEllipsis: boolean
  trailingEllipsis: boolean
}

/** Such as "to" or «و». By themselves they would be marked within other words. */
const LITTLE_WORDS = /(?<!\S)[\p{Script=Latin}\p{Script=Arabic}]{1,2}(?!\S)/gu

/** Returns an excerpt around the first match, with all marked. If the words stand apart, it shows the longest of them. */
export function buildSearchExcerpt(text: string, query: string, window = 180): SearchExcerpt {
  const whole = text.replace(/\s+/g, ' ').trim()
  const size = Math.max(1, Math.trunc(window))
  let pattern = searchPattern(query)
  let [match] = whole.matchAll(pattern)
  if (!match) {
    const words = foldSearchText(query).replace(LITTLE_WORDS, '')
    pattern = searchPattern(words.trim() || query, 'words')
    match = [...whole.matchAll(pattern)].sort((one, other) => other[0].length - one[0].length)[0]
  }
  const length = Math.min(match?.[0].length ?? 0, size)
  const centred = length && match!.index! - Math.floor((size - length) / 2)
  const start = Math.min(Math.max(centred, 0), Math.max(whole.length - size, 0))
  return {
    segments: splitMatches(whole.slice(start, start + size), pattern),
    leadingEllipsis: start > 0,
    trailingEllipsis: start + size < whole.length,
  }
}

function splitMatches(text: string, pattern: RegExp): ExcerptSegment[] {
  const segments: ExcerptSegment[] = []
  let end = 0
  for (const { 0: found, index } of text.matchAll(pattern)) {
    if (!found) break
    if (index > end) segments.push({ text: text.slice(end, index), match: false })
    segments.push({ text: found, match: true })
    end = index + found.length
  }
  if (end < text.length) segments.push({ text: text.slice(end), match: false })
  return segments
}
