let reader: HTMLTextAreaElement | undefined

/** `&copy;` → `©`. A textarea doesn't parse elements. */
export function decodeHTML(entity: string): string {
  reader ??= document.createElement('textarea')
  reader.innerHTML = entity
  // Unknown names may begin like a known one: `&notes;` would become `¬es;`.
  return reader.value.length > 2 ? entity : reader.value
}

export const decodeHTMLStrict = decodeHTML

/** Punctuation and symbols. */
export const P = /\p{P}/u
export const S = /\p{S}/u

/** Never used: `parser.ts` lets the parser neither find nor normalize addresses. */
export default class {}
export const [parse, format, encode, decode]: undefined[] = []
