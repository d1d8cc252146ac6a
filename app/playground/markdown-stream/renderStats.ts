/** What a pane holds after it was given `text`. */
export function collectRenderStats(host: Element | null, text: string) {
  // A null host counts as 0 for every selector.
  const count = (selector: string) => host?.querySelectorAll(selector).length ?? 0
  // A pre inside a .chat-code-block is left out, so a block and its inner pre count as 1, not 2.
  return {
    characters: text.length,
    textCharacters: host?.textContent.length ?? 0,
    elements: count('*'),
    codeBlocks: count('.chat-code-block, pre:not(.chat-code-block *)'),
    diagrams: count('.answer-diagram'),
    math: count('.answer-formula'),
    tables: count('table'),
    lists: count('ul, ol'),
  }
}
