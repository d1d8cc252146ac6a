export interface ExcerptSegment {
  text: string
  match: boolean
}

export interface SearchExcerpt {
  segments: ExcerptSegment[]
  leadingEllipsis: boolean
  trailingEllipsis: boolean
}

const collapse = (text: string) => text.replace(/\s+/g, ' ').trim()

/** The part of a text around the first place where the query stands, with every match marked. */
export function buildSearchExcerpt(text: string, query: string, window = 180): SearchExcerpt {
  const whole = collapse(text)
  const needle = collapse(query).toLowerCase()
  const size = Math.max(1, Math.trunc(window))
  if (!whole) return { segments: [], leadingEllipsis: false, trailingEllipsis: false }

  const position = needle ? whole.toLowerCase().indexOf(needle) : -1
  if (position < 0) {
    const segments = [{ text: whole.slice(0, size), match: false }]
    return { segments, leadingEllipsis: false, trailingEllipsis: whole.length > size }
  }
  if (whole.length <= size) {
    return { segments: splitMatches(whole, needle), leadingEllipsis: false, trailingEllipsis: false }
  }
  const centred = position - Math.floor((size - Math.min(needle.length, size)) / 2)
  const start = Math.min(Math.max(centred, 0), whole.length - size)
  return {
    segments: splitMatches(whole.slice(start, start + size), needle),
    leadingEllipsis: start > 0,
    trailingEllipsis: start + size < whole.length,
  }
}

export function splitMatches(text: string, needle: string): ExcerptSegment[] {
  if (!text) return []
  const lower = text.toLowerCase()
  // Some letters grow when lower-cased; positions would no longer fit.
  if (!needle || lower.length !== text.length) return [{ text, match: false }]
  const segments: ExcerptSegment[] = []
  let end = 0
  for (let at = lower.indexOf(needle); at >= 0; at = lower.indexOf(needle, end)) {
    if (at > end) segments.push({ text: text.slice(end, at), match: false })
    end = at + needle.length
    segments.push({ text: text.slice(at, end), match: true })
  }
  if (end < text.length) segments.push({ text: text.slice(end), match: false })
  return segments
}
