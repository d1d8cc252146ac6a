/** Texts as the turns of a conversation that the user begins; ids count from 1. */
export function alternatingTurns(idPrefix: string, texts: string[]) {
  return texts.map((content, index) => ({
    id: `${idPrefix}${index + 1}`,
    role: index % 2 === 0 ? ('user' as const) : ('assistant' as const),
    content,
  }))
}
