import type StateBlock from 'markdown-it/lib/rules_block/state_block.mjs'

/** A line without its indentation and the markers of the quotes and lists around it. */
export const lineText = (state: StateBlock, line: number) =>
  state.src.slice(state.bMarks[line]! + state.tShift[line]!, state.eMarks[line])

/** Adds a paragraph and returns its opening token. */
export function pushParagraph(state: StateBlock, content: string) {
  const opening = state.push('paragraph_open', 'p', 1)
  const inline = state.push('inline', '', 0)
  inline.content = content
  inline.children = []
  state.push('paragraph_close', 'p', -1)
  return opening
}
