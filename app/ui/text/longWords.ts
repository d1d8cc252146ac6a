import { h, type VNodeArrayChildren } from 'vue'

/** Browsers reshape a long word for every line that it wraps over, which takes seconds for 50,000 letters. */
const LONGEST_WORD = 500
const WORD = new RegExp(String.raw`\S{1,${LONGEST_WORD}}`, 'gu')
/** With more pieces, each is a block with `content-visibility: auto`. */
const MOST_INLINE_PIECES = 16
const SKIPPED_OFF_SCREEN =
  'inline-block max-w-full align-top [content-visibility:auto] [contain-intrinsic-size:auto_100vw_auto_8lh]'

/** Splits overlong words. Render a `<wbr>` between the pieces. */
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
