import { foldSearchText } from '@/foundation/search/foldSearchText'
import type { SlashCommand } from './SlashCommand'

type Searched = Pick<SlashCommand, 'id' | 'label' | 'keywords' | 'disabledReason'>

/** Also segments languages without spaces. */
const words = new Intl.Segmenter(undefined, { granularity: 'word' })

/** The commands that have a word which begins with the query. */
export function matchCommands<Command extends Searched>(commands: readonly Command[], query: string) {
  if (!query) return commands
  const named = commands.find((command) => isNamedBy(command, query))
  // An exact match that is disabled hides all others, so that Enter doesn't run another command.
  if (named?.disabledReason) return [named]
  const wanted = fold(query)
  return commands.filter(({ id, label, keywords }) =>
    hasWordStart(fold(`${id} ${label} ${keywords}`), wanted),
  )
}

export const isNamedBy = ({ id }: Searched, query: string) => id === query.toLowerCase()

/** Arabic writes its article and the word as one: “لغة” begins in “اللغة”. */
const isWordStart = (before: string) => ['', 'ال', 'لل'].includes(before)

function hasWordStart(text: string, wanted: string) {
  for (let at = text.indexOf(wanted); at >= 0; at = text.indexOf(wanted, at + 1)) {
    const word = words.segment(text).containing(at)
    if (word?.isWordLike && isWordStart(text.slice(word.index, at))) return true
  }
  return false
}

/** Removes zero-width non-joiners, since spaces would end the query. */
const fold = (text: string) => foldSearchText(text.replaceAll('\u200c', ''))
