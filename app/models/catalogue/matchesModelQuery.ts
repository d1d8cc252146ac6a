import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import { foldSearchText } from '@/foundation/search/foldSearchText'
import { useModelDisplay } from '@/server-state/models/useModelDisplay'

interface SearchedModel {
  displayName?: string
  company?: string
  tags?: readonly ({ name?: string } | null)[] | null
}

const tokensOf = (text?: string) =>
  foldSearchText(text ?? '')
    .split(' ')
    .filter(Boolean)

export const modelSearchTokens = ({ displayName, tags }: SearchedModel) => [
  ...new Set([displayName, ...(tags ?? []).map((tag) => tag?.name)].flatMap(tokensOf)),
]

/** Every key press matches all models. Records are immutable. */
const knownTokens = memoizeByObject(modelSearchTokens)
let lastQuery = { text: '', tokens: [] as string[] }

const { modelTagName } = useModelDisplay()
/** Other searchable words: the company and the translated tags. */
const wordsBeside = ({ company, tags }: SearchedModel) =>
  [company, ...(tags ?? []).map((tag) => modelTagName(tag?.name))].flatMap(tokensOf)

/** Fuzzy match: ignores accents and order, and allows one typo in longer words. */
export function matchesModelQuery(model: SearchedModel, query: string) {
  const tokens = knownTokens(model)
  if (query !== lastQuery.text) lastQuery = { text: query, tokens: tokensOf(query) }
  return lastQuery.tokens.every(
    (wanted) =>
      tokens.some((token) => matchesToken(wanted, token)) ||
      wordsBeside(model).some((word) => word.startsWith(wanted)),
  )
}

const matchesToken = (wanted: string, token: string) =>
  isSubsequence(wanted, token) || (wanted.length >= 4 && isWithinOneSlip(wanted, token))

function isSubsequence(wanted: string, token: string) {
  let found = 0
  // Not `for…of`: an emoji is two units of a text.
  for (let at = 0; at < token.length; at++) if (token[at] === wanted[found]) found++
  return found >= wanted.length
}

/** One insertion, deletion, substitution or transposition. */
function isWithinOneSlip(a: string, b: string) {
  if (Math.abs(a.length - b.length) > 1) return false
  let start = 0
  while (start < a.length && a[start] === b[start]) start++
  const rest = (text: string, from: number) => text.slice(start + from)
  if (a.length > b.length) return rest(a, 1) === rest(b, 0)
  if (a.length < b.length) return rest(a, 0) === rest(b, 1)
  const isSwap = a[start] === b[start + 1] && a[start + 1] === b[start] && rest(a, 2) === rest(b, 2)
  return isSwap || rest(a, 1) === rest(b, 1)
}
