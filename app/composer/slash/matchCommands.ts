import { foldSearchText } from '@/foundation/search/foldSearchText'
import type { SlashCommand } from './SlashCommand'

type Searched = Pick<SlashCommand, 'id' | 'label' | 'keywords' | 'disabledReason'>

/** It also finds the words of languages that write no blanks. */
const words = new Intl.Segmenter(undefined, { granularity: 'word' })

/** The commands that have a word which begins with the query. */
export function matchCommands<Command extends Searched>(commands: readonly Command[], query: string) {
  if (!query) return commands
  const named = commands.find((command) => isNamedBy(command, query))
  // Enter must not run a neighbour in place of the command that was named.
  if (named?.disabledReason) return [named]
  const wanted = fold(query)
  return commands.filter(({ id, label, keywords }) =>
    hasWordStart(fold(`${id} ${label} ${keywords}`), wanted),
  )
}

export const isNamedBy = ({ id }: Searched, query: string) => id === query.toLowerCase()

function hasWordStart(text: string, wanted: string) {
  for (let at = text.indexOf(wanted); at >= 0; at = text.indexOf(wanted, at + 1)) {
    const word = words.segment(text).containing(at)
    if (word?.index === at && word.isWordLike) return true
  }
  return false
}

/** A blank would end the query, so a half-space counts for nothing. */
const fold = (text: string) => foldSearchText(text.replaceAll('\u200c', ''))
