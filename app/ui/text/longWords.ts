import { type FunctionalComponent, h, type VNodeArrayChildren } from 'vue'

/** Browsers shape a word again for every line that it wraps over: one of 50,000 letters takes seconds. */
export const LONGEST_WORD = 500
const WORD = new RegExp(String.raw`\S{1,${LONGEST_WORD}}`, 'gu')
/** Beyond so many pieces each is a box, which the browser lays out only near the screen. */
const MOST_INLINE_PIECES = 16
const SKIPPED_OFF_SCREEN =
  'inline-block max-w-full align-top [content-visibility:auto] [contain-intrinsic-size:auto_100vw_auto_8lh]'

/** Cuts a text inside its overlong words. A `<wbr>` belongs between the pieces. */
export function splitLongWords(text: string): string[] {
  if (text.length <= LONGEST_WORD) return [text]
  const pieces: string[] = []
  let start = 0
  for (const { 0: word, index } of text.matchAll(WORD)) {
    if (word.length < LONGEST_WORD) continue
    pieces.push(text.slice(start, index + word.length))
    start = index + word.length
  }
  return [...pieces, text.slice(start)]
}

export function withWordBreaks(
  text: string,
  renderPiece = (piece: string): VNodeArrayChildren => [piece],
): VNodeArrayChildren {
  const pieces = splitLongWords(text)
  if (pieces.length > MOST_INLINE_PIECES) {
    return pieces.map((piece) => h('span', { class: SKIPPED_OFF_SCREEN }, renderPiece(piece)))
  }
  return pieces.flatMap((piece, index) => (index ? [h('wbr'), ...renderPiece(piece)] : renderPiece(piece)))
}

/** Plain text that is quick to lay out however long its words are. */
export const BreakableText: FunctionalComponent<{ text: string }> = ({ text }) => withWordBreaks(text)
BreakableText.props = ['text']
